import { CircleCheck, CircleX } from 'lucide-react'
import type { BiosCheckResult, BiosFileStatus } from '../../../common/channel/fileSystem'
import type { SystemCodeType } from '../../../common/enumerations'
import { bySystemName, filesRequiredOf, systemNameOf } from './emulatorBios'

interface SystemFilesProps {
  kind: 'BIOS' | 'Firmware'
  systemCodes: SystemCodeType[]
  /** The BIOS check of each system; empty without a BIOS folder. */
  checks: BiosCheckResult[]
}

/**
 * Lists the BIOS or firmware files of each system, found or missing. Without a folder to check, it lists which files
 * are expected.
 */
export function SystemFiles({ kind, systemCodes, checks }: SystemFilesProps) {
  if (checks.length > 0)
    return checks.map(({ systemCode, systemName, files, totalFound }) => (
      <FilesCard
        key={systemCode}
        title={`${systemName} ${kind} Files`}
        note={`${totalFound}/${files.length} found`}
        files={files}
      />
    ))
  return systemCodes
    .toSorted(bySystemName)
    .map((code) => (
      <FilesCard
        key={code}
        title={`Expected ${systemNameOf(code)} ${kind} Files`}
        files={filesRequiredOf(code).map((file) => ({ ...file, found: false, isExpected: true }))}
      />
    ))
}

interface FilesCardProps {
  title: string
  note?: string
  files: (BiosFileStatus & { isExpected?: boolean })[]
}

const FilesCard = ({ title, note, files }: FilesCardProps) => (
  <section className="kit-card p-5">
    <div className="mb-3 flex items-baseline justify-between gap-3">
      <h2 className="font-semibold text-bright text-sm">{title}</h2>
      {note && <span className="text-steel text-xs tabular-nums">{note}</span>}
    </div>
    {files.length === 0 && <p className="text-compact text-steel">No required files listed.</p>}
    <ul className="flex flex-col gap-2.5">
      {files.map((file) => (
        <FileRow key={file.fileName} file={file} />
      ))}
    </ul>
  </section>
)

function FileRow({ file }: { file: FilesCardProps['files'][number] }) {
  const { fileName, description, required, found, foundAs, isExpected } = file
  const isMissing = required && !found
  const Icon = found ? CircleCheck : CircleX
  const note = isExpected ? '' : isMissing ? ' (required)' : required ? '' : ' (optional)'
  return (
    <li className="flex gap-2.5">
      <Icon
        size={16}
        className="emulator-tone mt-0.5 shrink-0"
        data-tone={found ? 'ok' : required ? 'err' : 'muted'}
        aria-label={found ? 'Found' : 'Not found'}
      />
      <div className="min-w-0">
        <p className="emulator-tone break-all font-mono text-compact" data-tone={isMissing ? 'err' : 'plain'}>
          {fileName}
          {foundAs && foundAs !== fileName && <span className="text-steel"> (found as: {foundAs})</span>}
        </p>
        <p className="text-steel text-xs">
          {description}
          {note}
        </p>
      </div>
    </li>
  )
}
