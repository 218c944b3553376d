import { fireEvent, render, screen, waitFor } from '@testing-library/react'
import { useEffect } from 'react'
import { expect, test, vi } from 'vitest'
import { FolderBrowserModal } from '../folders/folderBrowser/FolderBrowserModal'
import { GamepadProvider } from '../input/GamepadProvider'
import { ModalProvider, useModal } from '../kit/ModalProvider'
import { ipcStandIn } from '../testing/ipcStandIn'
import { isSettingsNavEntryActive } from './navigation/isSettingsNavEntryActive'

// A sub-page lights the closest entry above it. The processing page belongs to auto-import, so the
// entry of folders stays inactive although its link is also a prefix of the path.
test.each([
  ['/settings/folders/auto-import/processing/', '/settings/folders/auto-import/', true],
  ['/settings/folders/auto-import/processing/', '/settings/folders/', false],
  ['/settings/emulators/emulator/', '/settings/emulators/', false],
  ['/settings/account/', '/settings/account/', true],
])('on %s the entry of %s is active: %s', (path, link, isActive) => {
  expect(isSettingsNavEntryActive(path, link)).toBe(isActive)
})

/**
 * The hook for modals reads a context, so the modal has to be opened by a component inside the
 * provider and not by the test itself.
 */
function BrowserOpen({ initialPath, onSelectFolder }: { initialPath: string; onSelectFolder: (path: string) => void }) {
  const { modalOpen } = useModal()
  useEffect(() => modalOpen('folderBrowser', { initialPath, onSelectFolder }), [modalOpen, initialPath, onSelectFolder])
  return <FolderBrowserModal />
}

// The steps run from the starting folder up to the root, so each click on Back moves one index on:
// D:\Roms\SNES, D:\Roms, D:.
test.each([
  {
    platform: 'win32' as const,
    drive: { letter: 'D:', label: 'Data' },
    steps: ['D:\\Roms\\SNES', 'D:\\Roms', 'D:'],
    locked: 'D:\\Locked',
  },
  {
    platform: 'linux' as const,
    drive: { letter: '/', label: 'sda1' },
    steps: ['/roms/snes', '/roms', '/'],
    locked: '/locked',
  },
])('on $platform the player goes up to the drives, past what is locked, and selects a folder', async (example) => {
  const { platform, drive, steps, locked } = example
  const folder = { name: 'Locked', path: locked, isDirectory: true, extension: '' }
  const directoryFoldersGet = (path: string) => {
    // Any other path lists the locked folder, so it can be clicked at whatever level the walk has
    // reached.
    if (path === locked) throw new Error('EACCES')
    return [folder]
  }
  ipcStandIn({ apiFileSystem: { diskDrivesGet: () => [drive], directoryFoldersGet } }, { platform })
  const onSelectFolder = vi.fn()
  render(
    <GamepadProvider>
      <ModalProvider>
        <BrowserOpen initialPath={steps[0]!} onSelectFolder={onSelectFolder} />
      </ModalProvider>
    </GamepadProvider>,
  )
  await screen.findByText(steps[0]!)
  const driveButton = await screen.findByText(`${drive.label} (${drive.letter})`)
  // Nothing has been clicked yet: the drive is recognised from the initial path.
  expect(driveButton.getAttribute('aria-pressed')).toBe('true')
  fireEvent.click(screen.getByText('Back'))
  await screen.findByText(steps[1]!)
  fireEvent.click(screen.getByText('Back'))
  await screen.findByText(steps[2]!)
  fireEvent.click(screen.getByText('Locked'))
  await screen.findByText(`Access denied for path: ${locked}`)
  fireEvent.click(screen.getByText('Back to Drives'))
  await screen.findByText('Select a drive to browse folders')
  // In the list of drives no folder is open, so there is nothing to select.
  expect(screen.getByText('Select This Folder').closest('button')?.disabled).toBe(true)
  fireEvent.click(driveButton)
  await screen.findByText(steps[2]!)
  fireEvent.click(screen.getByText('Select This Folder'))
  expect(onSelectFolder).toHaveBeenCalledWith(steps[2])
  // The text is matched as a whole, so this looks for the modal's own wording and not for the
  // button Select This Folder.
  await waitFor(() => expect(screen.queryByText('Select Folder')).toBeNull())
})
