import {
  AppWindow,
  ChartLine,
  CircleUserRound,
  CloudUpload,
  Droplet,
  FileText,
  FlaskConical,
  Folder,
  FolderInput,
  Gamepad2,
  KeyRound,
  LibraryBig,
  type LucideIcon,
  Medal,
  MonitorCog,
  Package,
  PanelLeft,
  Server,
  SlidersHorizontal,
  Sparkles,
  Trophy,
} from 'lucide-react'
import type { ReactNode } from 'react'
import { AchievementsSettingsPage } from '../achievements/AchievementsSettingsPage'
import { RaImportBrowser } from '../achievements/import/RaImportBrowser'
import { EmulatorsListPage } from '../emulators/list/EmulatorsListPage'
import { GameFoldersPage } from '../folders/GameFoldersPage'
import { AUTO_IMPORT_PAGE } from '../folders/import/AutoImport'
import { AutoImportPage } from '../folders/import/AutoImportPages'
import { SmartBezelPreviewPage } from '../trackers/preview/SmartBezelPreviewPage'
import { AccountPage } from './account/AccountPage'
import { BehaviorSettingsPage } from './behavior/BehaviorSettingsPage'
import { CloudSavesPage } from './cloudSaves/CloudSavesPage'
import { ControllerSettingsPage } from './controller/ControllerSettingsPage'
import { CredentialsPage } from './credentials/CredentialsPage'
import { AppInfoPage } from './developer/AppInfoPage'
import { ReleaseNotesPage } from './developer/ReleaseNotesPage'
import { CloudAssetsPage } from './library/CloudAssetsPage'
import { CollectionsSettingsPage } from './library/CollectionsSettingsPage'
import { UserFilesPage } from './library/UserFilesPage'
import { UserGamesPage } from './library/UserGamesPage'
import { ServerSettingsPage } from './server/ServerSettingsPage'
import { SystemsMenuSettingsPage } from './systemsMenu/SystemsMenuSettingsPage'
import { ThemeSettingsPage } from './theme/ThemeSettingsPage'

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

/** All settings pages. A row gives a page its route and its entry in the navigation. */
export const SettingsNavSections: SettingsNavSection[] = [
  {
    name: 'Account',
    pages: [
      { title: 'Account', link: '/settings/account/', icon: CircleUserRound, page: <AccountPage /> },
      { title: 'Achievements', link: '/settings/achievements/', icon: Trophy, page: <AchievementsSettingsPage /> },
      { title: 'Credentials', link: '/settings/credentials/', icon: KeyRound, page: <CredentialsPage /> },
    ],
  },
  {
    name: 'Library',
    pages: [
      { title: 'Emulators', link: '/settings/emulators/', icon: MonitorCog, page: <EmulatorsListPage /> },
      { title: 'Folders', link: '/settings/folders/', icon: Folder, page: <GameFoldersPage /> },
      { title: 'Collections', link: '/settings/collections/', icon: LibraryBig, page: <CollectionsSettingsPage /> },
      { title: 'Files', link: '/settings/userFiles/', icon: FileText, page: <UserFilesPage /> },
      { title: 'Games', link: '/settings/userGames/', icon: Package, page: <UserGamesPage /> },
      { title: 'Cloud Saves', link: '/settings/cloud-saves/', icon: CloudUpload, page: <CloudSavesPage /> },
      { title: 'Cloud Assets', link: '/settings/cloud-assets/', icon: ChartLine, page: <CloudAssetsPage /> },
      { title: 'Migration', link: AUTO_IMPORT_PAGE, icon: FolderInput, page: <AutoImportPage /> },
    ],
  },
  {
    name: 'Import',
    pages: [
      {
        title: 'RetroAchievements',
        link: '/settings/import/retro-achievements/',
        icon: Medal,
        page: <RaImportBrowser />,
      },
    ],
  },
  {
    name: 'Settings',
    pages: [
      { title: 'Systems Menu', link: '/settings/systems/', icon: PanelLeft, page: <SystemsMenuSettingsPage /> },
      { title: 'Controller', link: '/settings/controller/', icon: Gamepad2, page: <ControllerSettingsPage /> },
      { title: 'Behavior', link: '/settings/behavior/', icon: SlidersHorizontal, page: <BehaviorSettingsPage /> },
      { title: 'Theme', link: '/settings/theme/', icon: Droplet, page: <ThemeSettingsPage /> },
      { title: 'Server', link: '/settings/server/', icon: Server, page: <ServerSettingsPage /> },
    ],
  },
  {
    name: 'Developer',
    pages: [
      { title: "What's New", link: '/settings/developer/whats-new/', icon: Sparkles, page: <ReleaseNotesPage /> },
      { title: 'App', link: '/settings/developer/app/', icon: AppWindow, page: <AppInfoPage /> },
      {
        title: 'Smart Bezels',
        link: '/settings/developer/experimental/',
        icon: FlaskConical,
        page: <SmartBezelPreviewPage />,
      },
    ],
  },
]
