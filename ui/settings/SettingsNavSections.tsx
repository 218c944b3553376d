import { CircleUserRound, Folder, FolderInput, KeyRound, type LucideIcon, MonitorCog } from 'lucide-react'
import type { ReactNode } from 'react'
import { EmulatorsListPage } from '../emulators/list/EmulatorsListPage'
import { GameFoldersPage } from '../folders/GameFoldersPage'
import { AUTO_IMPORT_PAGE } from '../folders/import/AutoImport'
import { AutoImportPage } from '../folders/import/AutoImportPages'
import { AccountPage } from './account/AccountPage'
import { CredentialsPage } from './credentials/CredentialsPage'

export interface SettingsPage {
  title: string
  link: string
  icon: LucideIcon
  page: ReactNode
}

export interface SettingsNavSection {
  name: string
  pages: SettingsPage[]
}

/** Every settings page. A row here gives a page its route and its entry in the navigation. */
export const SettingsNavSections: SettingsNavSection[] = [
  {
    name: 'Account',
    pages: [
      { title: 'Account', link: '/settings/account/', icon: CircleUserRound, page: <AccountPage /> },
      { title: 'Credentials', link: '/settings/credentials/', icon: KeyRound, page: <CredentialsPage /> },
    ],
  },
  {
    name: 'Library',
    pages: [
      { title: 'Emulators', link: '/settings/emulators/', icon: MonitorCog, page: <EmulatorsListPage /> },
      { title: 'Folders', link: '/settings/folders/', icon: Folder, page: <GameFoldersPage /> },
      { title: 'Migration', link: AUTO_IMPORT_PAGE, icon: FolderInput, page: <AutoImportPage /> },
    ],
  },
]
