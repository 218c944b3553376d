/*
 * Draws the back button and breadcrumb for two kinds of page, telling them apart by its props. On
 * an emulator page both lead to the list; on a core page the back button leads to the emulator's
 * cores tab, and the breadcrumb gains a link to it.
 */
import { ArrowLeft } from 'lucide-react'
import type { Id } from '../../../common/records'
import { IconButton } from '../../kit/buttons/IconButton'
import { TextButton } from '../../kit/ComponentKit'
import { useHistoryNavigate } from '../../state/navigation/useHistoryNavigate'

interface EmulatorPageHeaderProps {
  emulatorTitle: string
  /** The page of a core sets both. */
  coreTitle?: string
  userEmulatorId?: Id
}

const LIST = '/settings/emulators'

/** The breadcrumb and the back button of the emulator and core pages. */
export function EmulatorPageHeader({ emulatorTitle, coreTitle, userEmulatorId }: EmulatorPageHeaderProps) {
  const { navigate } = useHistoryNavigate()
  // Both values are needed: with a title but no id the link below would contain "undefined", so
  // the header then falls back to the emulator form.
  const isCorePage = Boolean(coreTitle && userEmulatorId)
  // Built on every render, but used only when `isCorePage` is true.
  const emulatorLink = `${LIST}/emulator?id=${userEmulatorId}&tab=cores`
  return (
    <div className="flex items-center gap-2">
      <IconButton
        label={isCorePage ? 'Back to emulator' : 'Back to emulators'}
        onClick={() => navigate(isCorePage ? emulatorLink : LIST)}
      >
        <ArrowLeft aria-hidden />
      </IconButton>
      <nav aria-label="Breadcrumb" className="flex min-w-0 items-center gap-2 text-compact">
        <TextButton role="link" onClick={() => navigate(LIST)}>
          Emulators
        </TextButton>
        <span aria-hidden>/</span>
        {isCorePage && (
          <>
            <TextButton role="link" className="truncate" onClick={() => navigate(emulatorLink)}>
              {emulatorTitle}
            </TextButton>
            <span aria-hidden>/</span>
          </>
        )}
        <span className="truncate text-bright" title={coreTitle && isCorePage ? coreTitle : emulatorTitle}>
          {isCorePage ? coreTitle : emulatorTitle}
        </span>
      </nav>
    </div>
  )
}
