import type { RegionType, SystemCodeType } from '../../common/enumerations'
import { titleAdjust } from '../../common/library/titleAdjust'
import { zipCreate } from '../archives/zipCreate'
import { secretHash } from '../endpoints/session/accounts'
import { idOf } from '../store/ids'
import type { StoredRecords } from '../store/recordKinds'
import type { Store } from '../store/Store'
import { seededGameId } from './seedGames'

/** Firmware in name only. The systems differ in how their files are found: whole, under another name, or packed. */
const systemFiles: [SystemCodeType, file: string, packed?: string][] = [
  ['SEGACD', 'bios_CD_U.bin'],
  ['SEGACD', 'bios_CD_E.bin'],
  ['SEGACD', 'bios_CD_J.bin'],
  ['PS1', 'SCPH5501.BIN'],
  ['SATURN', 'saturn-bios.zip', 'saturn_bios.bin'],
  ['MAME', 'neogeo.zip', 'readme.txt'],
  ['FDS', 'disksys.rom'],
  ['SATELLAVIEW', 'BS-X.bin'],
  ['PCECD', 'syscard3.pce'],
  ['DS', 'firmware.bin'],
  ['NEOGEOCD', 'neocd_z.rom'],
  ['LYNX', 'lynxboot.img'],
  // The file that a 3DO game cannot start without is missing.
  ['3DO', 'goldstar.bin'],
]

export function systemFilesSeed(store: Store) {
  for (const [systemCode, file, packed] of systemFiles) {
    const id = idOf('systemFile', `${systemCode} ${file}`)
    const bytes = Buffer.from(`Vantor demo firmware: ${file}\n`)
    store.put('systemFile', { id, systemCode, file, fileExtension: file.split('.').at(-1)! })
    store.contentPut(id, packed ? zipCreate({ [packed]: bytes }) : bytes)
  }
}

type Cheat = Partial<StoredRecords['gameCheat']> & { system: SystemCodeType; title: string }

const entry = (index: number, description: string, code: string) => ({
  index,
  description,
  code,
  enabledDefault: false,
})

const cheats: Cheat[] = [
  ...(['US', 'EU', 'UNKNOWN'] as RegionType[]).map((region) => ({
    system: 'PS2' as const,
    title: `All doors open (${region})`,
    region,
    serial: `DEMO-000${region.length}`,
    crc: '0BADF00D',
    pnachFileName: '0BADF00D.pnach',
    rawCheatSource: 'patch=1,EE,00000000,word,00000001',
    entries: [entry(0, 'Open every door', '00000000 00000001'), entry(1, 'Never tired', '00000004 000000FF')],
  })),
  {
    system: 'PS2',
    title: 'Wide picture',
    kind: 'PATCH',
    region: 'US',
    crc: '0BADF00D',
    pnachFileName: '0BADF00D.pnach',
    rawCheatSource: 'patch=1,EE,00000010,word,3FAAAAAB',
    entries: [entry(0, '16:9', '00000010 3FAAAAAB')],
  },
  {
    system: 'SNES',
    title: 'Action codes',
    region: 'US',
    launchChtContent:
      'cheats = 1\n\ncheat0_desc = "Never lose a life"\ncheat0_code = "7E0000:09"\ncheat0_enable = false\n',
    entries: [entry(0, 'Never lose a life', '7E0000:09')],
  },
  {
    system: 'NES',
    title: 'Points',
    region: 'US',
    // The address at which the demo player's NES games keep their points.
    entries: [entry(0, 'Always 99 points', '0010:63'), entry(1, 'Always 50 points', '0010:32')],
  },
  {
    system: 'NES',
    title: 'Moon jump',
    region: 'US',
    entries: [entry(0, 'Jump as high as you like', '0000:01')],
  },
  {
    system: 'MAME',
    title: 'Arcade options',
    importSource: 'FBNEO_INI',
    entries: [
      {
        ...entry(0, 'Coins for free', ''),
        fbneoBlockIndex: 0,
        fbneoOptionNameSanitized: 'coins_for_free',
        fbneoOptionValueEnabled: '1 - Enabled',
        fbneoOptionValueDisabled: '0 - Disabled',
      },
    ],
  },
  { system: 'GENESIS', title: 'Nothing known yet' },
]

export function cheatsSeed(store: Store) {
  for (const { system, title, ...cheat } of cheats) {
    const game = store
      .find('game', { systemCode: system, releaseType: 'RELEASED' })
      .sort((a, b) => (b.rating ?? 0) - (a.rating ?? 0))[0]
    if (!game) continue
    const entries = cheat.entries ?? []
    store.put('gameCheat', {
      id: idOf('gameCheat', `${system} ${title}`),
      gameId: game.id,
      systemCode: system,
      kind: 'CHEAT',
      title,
      region: 'UNKNOWN',
      serial: null,
      crc: null,
      pnachFileName: null,
      cheatCount: entries.length,
      importSource: 'VANTOR',
      rawCheatSource: null,
      launchChtContent: null,
      entries,
      ...cheat,
    })
  }
}

/** Games as other catalogues list them: some we have under the same name, some we do not have at all. */
export const outsideGames: [
  title: string,
  year: number,
  system: SystemCodeType,
  developer: string,
  publisher: string,
][] = [
  ['Super Metroid', 1994, 'SNES', 'Nintendo R&D1', 'Nintendo'],
  ['Super Mario World', 1990, 'SNES', 'Nintendo EAD', 'Nintendo'],
  ['Jaki Crush', 1992, 'SNES', 'Compile', 'Naxat Soft'],
  ['Sutte Hakkun', 1997, 'SNES', 'Indieszero', 'Nintendo'],
  ['Umihara Kawase', 1994, 'SNES', 'TNN', 'TNN'],
  ['Gimmick!', 1992, 'NES', 'Sunsoft', 'Sunsoft'],
  ['Summer Carnival ’92: Recca', 1992, 'NES', 'KID', 'Naxat Soft'],
  ['Panorama Cotton', 1994, 'GENESIS', 'Success', 'Sunsoft'],
  ['Pulseman', 1994, 'GENESIS', 'Game Freak', 'Sega'],
  ['Racing Lagoon', 1999, 'PS1', 'Square', 'Square'],
  ['Tobal 2', 1997, 'PS1', 'DreamFactory', 'Square'],
]
const steamGames: [appId: string, title: string, year: number, developer: string, publisher: string][] = [
  ['504230', 'Celeste', 2018, 'Maddy Makes Games', 'Maddy Makes Games'],
  ['367520', 'Hollow Knight', 2017, 'Team Cherry', 'Team Cherry'],
  ['413150', 'Stardew Valley', 2016, 'ConcernedApe', 'ConcernedApe'],
  ['753640', 'Outer Wilds', 2019, 'Mobius Digital', 'Annapurna Interactive'],
  ['219150', 'Hotline Miami', 2012, 'Dennaton Games', 'Devolver Digital'],
  ['257510', 'The Talos Principle', 2014, 'Croteam', 'Devolver Digital'],
  ['322500', 'SUPERHOT', 2016, 'SUPERHOT Team', 'SUPERHOT Team'],
  ['632360', 'Risk of Rain 2', 2020, 'Hopoo Games', 'Gearbox Publishing'],
  ['1145360', 'Hades', 2020, 'Supergiant Games', 'Supergiant Games'],
  ['400', 'Portal', 2007, 'Valve', 'Valve'],
]

export function outsideCatalogsSeed(store: Store) {
  const add = (
    source: string,
    recordId: string,
    [title, year, systemCode, developer, publisher]: (typeof outsideGames)[number],
  ) => {
    const id = idOf('outsideGame', `${source} ${recordId}`)
    const titleCompare = titleAdjust(title)
    const linkedGameId = store.get('outsideGame', id)?.linkedGameId ?? null
    const names = { title, titleCompare, developer, publisher }
    store.put('outsideGame', { id, source, recordId, ...names, year, systemCode, linkedGameId })
  }
  outsideGames.forEach((game, index) => {
    add('IGDB', String(1000 + index), game)
    add('LAUNCHBOX', String(5000 + index), game)
  })
  for (const [appId, title, year, ...makers] of steamGames) add('STEAM', appId, [title, year, 'PC', ...makers])
  // One record is linked already.
  const known = store.get('game', seededGameId({ systemCode: 'SNES', title: 'Super Metroid', year: 1994 }))
  const record = store.get('outsideGame', idOf('outsideGame', 'IGDB 1000'))
  if (known && record && !known.idIgdb) {
    store.change('outsideGame', record, { linkedGameId: known.id })
    store.change('game', known, { idIgdb: record.recordId })
  }
  const games = steamGames.slice(0, 5).map(([appId, name]) => ({ appId, name }))
  store.put('steamProfile', { id: '76561190000000001', games })
  // The pair that the account page accepts: demo / demo-key.
  store.put('setting', { id: 'raKey:demo', value: secretHash('demo-key') })
}
