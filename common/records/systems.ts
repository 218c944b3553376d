import type { SystemCodeType, SystemMakerType } from '../enumerations'
import type { Flag, Id, SignedUrl } from './basics'

export interface System {
  code: SystemCodeType
  title: string
  titleLong?: string | null
  manufacturer?: SystemMakerType | null
  sortOrder?: number | null
  // Lower case, without the dot.
  validExtensions: string[]
  // The service knows both spellings, and may send neither.
  biosRequired?: Flag
  bios_required?: Flag
}

// A BIOS or firmware file. Its name may hold folders ("dolphin-emu/Sys/totaldb.dsy").
export interface SystemFile {
  id: Id
  url: SignedUrl
  file: string
  // Without the dot; in upper or lower case.
  fileExtension: string
}
