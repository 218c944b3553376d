import type { PathDialog } from '../Desktop'
import { pathPickerShow } from './pathPicker/pathPickerShow'
import type { SmallWindowPlace } from './SmallWindow'

export function pathDialogShow(place: SmallWindowPlace, dialog: PathDialog): Promise<string | null> {
  return pathPickerShow(place, dialog)
}
