// Which BIOS, firmware and key files the emulators of a system need. Whoever looks for them, fetches them or shows them
// reads this table.
import type { SystemCodeType } from '../enumerations'

export interface BiosFileRequirement {
  /** As it lies in the emulator's BIOS folder; it may name a subfolder. */
  fileName: string
  description: string
  /** No game of the system starts without it. */
  required: boolean
  /** Other names under which the same file counts. */
  alternateNames?: readonly string[]
  /** A zip archive that the emulator reads as it is: it is never unpacked. */
  noExtract?: true
}

export interface BiosRequirement {
  systemCode: SystemCodeType
  systemName: string
  files: readonly BiosFileRequirement[]
}

const ROWS: readonly BiosRequirement[] = [
  {
    systemCode: '3DO',
    systemName: '3DO Interactive Multiplayer',
    files: [
      { fileName: 'panafz10.bin', description: '3DO BIOS (Panasonic)', required: true },
      { fileName: 'panafz1.bin', description: '3DO BIOS (Panasonic FZ-1)', required: false },
      { fileName: 'goldstar.bin', description: '3DO BIOS (GoldStar)', required: false },
    ],
  },
  {
    systemCode: 'CDI',
    systemName: 'Philips CD-i',
    files: [{ fileName: 'cdi200.rom', description: 'CD-i BIOS', required: true, alternateNames: ['cdimono1.zip'] }],
  },
  {
    systemCode: 'DREAMCAST',
    systemName: 'Sega Dreamcast',
    files: [
      { fileName: 'dc_boot.bin', description: 'Dreamcast Boot ROM', required: true, alternateNames: ['dc.bin'] },
      { fileName: 'dc_flash.bin', description: 'Dreamcast Flash ROM', required: false },
    ],
  },
  {
    systemCode: 'DS',
    systemName: 'Nintendo DS',
    files: [
      { fileName: 'bios7.bin', description: 'NDS ARM7 BIOS', required: false },
      { fileName: 'bios9.bin', description: 'NDS ARM9 BIOS', required: false },
      { fileName: 'firmware.bin', description: 'NDS Firmware', required: true },
    ],
  },
  {
    systemCode: 'FDS',
    systemName: 'Famicom Disk System',
    files: [
      {
        fileName: 'disksys.rom',
        description: 'Famicom Disk System BIOS',
        required: true,
        alternateNames: ['DISKSYS.ROM'],
      },
    ],
  },
  {
    systemCode: 'FMTOWNS',
    systemName: 'FM Towns',
    files: [
      { fileName: 'fmt_fnt.rom', description: 'FM Towns Font ROM', required: true },
      { fileName: 'fmt_dic.rom', description: 'FM Towns Dictionary ROM', required: false },
    ],
  },
  {
    systemCode: 'GBA',
    systemName: 'Game Boy Advance',
    files: [{ fileName: 'gba_bios.bin', description: 'GBA BIOS', required: false, alternateNames: ['gba.bin'] }],
  },
  {
    systemCode: 'GCUBE',
    systemName: 'Nintendo GameCube',
    files: [
      { fileName: 'IPL.bin', description: 'GameCube IPL (Boot ROM)', required: false, alternateNames: ['gc-ipl.bin'] },
    ],
  },
  {
    systemCode: 'JAGUAR',
    systemName: 'Atari Jaguar',
    files: [{ fileName: 'jagboot.rom', description: 'Jaguar Boot ROM', required: false }],
  },
  {
    systemCode: 'LYNX',
    systemName: 'Atari Lynx',
    files: [{ fileName: 'lynxboot.img', description: 'Lynx Boot ROM', required: true }],
  },
  {
    systemCode: 'MSX',
    systemName: 'MSX',
    files: [
      { fileName: 'MSX.ROM', description: 'MSX BIOS', required: true },
      { fileName: 'MSX2.ROM', description: 'MSX2 BIOS', required: false },
      { fileName: 'MSX2EXT.ROM', description: 'MSX2 Extended BIOS', required: false },
      { fileName: 'MSX2P.ROM', description: 'MSX2+ BIOS', required: false },
    ],
  },
  {
    systemCode: 'MAME',
    systemName: 'MAME',
    files: [{ fileName: 'neogeo.zip', description: 'MAME Neo Geo BIOS', required: true, noExtract: true }],
  },
  {
    systemCode: 'NEOGEOCD',
    systemName: 'Neo Geo CD',
    files: [
      { fileName: 'neocd_f.rom', description: 'Neo Geo CD Front Loader BIOS', required: false },
      { fileName: 'neocd_t.rom', description: 'Neo Geo CD Top Loader BIOS', required: false },
      { fileName: 'neocd_z.rom', description: 'Neo Geo CDZ BIOS', required: true, alternateNames: ['neocd.bin'] },
    ],
  },
  {
    systemCode: 'PCECD',
    systemName: 'PC Engine CD',
    files: [
      {
        fileName: 'syscard3.pce',
        description: 'PC Engine System Card 3',
        required: true,
        alternateNames: ['syscard.pce'],
      },
    ],
  },
  {
    systemCode: 'PCFX',
    systemName: 'PC-FX',
    files: [{ fileName: 'pcfx.rom', description: 'PC-FX BIOS', required: true, alternateNames: ['pcfxbios.bin'] }],
  },
  {
    systemCode: 'PS1',
    systemName: 'PlayStation 1',
    files: [
      {
        fileName: 'scph1001.bin',
        description: 'PS1 BIOS (USA)',
        required: true,
        alternateNames: ['scph7003.bin', 'scph5501.bin'],
      },
      { fileName: 'scph5500.bin', description: 'PS1 BIOS (Japan)', required: false },
      { fileName: 'scph5502.bin', description: 'PS1 BIOS (Europe)', required: false, alternateNames: ['scph5552.bin'] },
    ],
  },
  {
    systemCode: 'PS2',
    systemName: 'PlayStation 2',
    files: [
      {
        fileName: 'SCPH-70012.bin',
        description: 'PS2 BIOS (USA)',
        required: true,
        alternateNames: ['bios_USA.bin', 'SCPH-70012_BIOS_V12_USA_200.bin'],
      },
      {
        fileName: 'SCPH-70004.bin',
        description: 'PS2 BIOS (Europe)',
        required: false,
        alternateNames: ['bios_EUR.bin'],
      },
      {
        fileName: 'SCPH-70000.bin',
        description: 'PS2 BIOS (Japan)',
        required: false,
        alternateNames: ['bios_JAP.bin'],
      },
    ],
  },
  {
    systemCode: 'PS3',
    systemName: 'PlayStation 3',
    files: [
      {
        fileName: 'PS3UPDAT.PUP',
        description: 'PS3 Firmware Update',
        required: true,
        alternateNames: ['PS3UPDAT491.PUP'],
      },
    ],
  },
  {
    systemCode: 'PSVITA',
    systemName: 'PlayStation Vita',
    files: [
      { fileName: 'PSVUPDAT.PUP', description: 'Main PS Vita firmware', required: true },
      { fileName: 'PSP2UPDAT.PUP', description: 'Firmware font / system data package', required: true },
    ],
  },
  {
    systemCode: 'PSP',
    systemName: 'PlayStation Portable',
    files: [
      { fileName: 'ppge_atlas.zim', description: 'PSP Font Atlas', required: false },
      { fileName: 'flash0_icon0.png', description: 'PSP Flash Icon', required: false },
    ],
  },
  {
    systemCode: 'SEGACD',
    systemName: 'Sega CD',
    files: [
      { fileName: 'bios_CD_U.bin', description: 'Sega CD BIOS (USA)', required: true },
      { fileName: 'bios_CD_E.bin', description: 'Sega CD BIOS (Europe)', required: false },
      { fileName: 'bios_CD_J.bin', description: 'Sega CD BIOS (Japan)', required: false },
    ],
  },
  {
    systemCode: 'SATELLAVIEW',
    systemName: 'Nintendo Satellaview',
    files: [
      {
        fileName: 'BS-X.bin',
        description: 'Satellaview BS-X BIOS',
        required: true,
        alternateNames: ['bs-x.bin', 'BSX.bin', 'bsx.bin'],
      },
    ],
  },
  {
    systemCode: 'SATURN',
    systemName: 'Sega Saturn',
    files: [
      {
        fileName: 'saturn_bios.bin',
        description: 'Saturn BIOS',
        required: true,
        alternateNames: ['sega_101.bin', 'mpr-17933.bin'],
      },
    ],
  },
  {
    systemCode: 'SWITCH',
    systemName: 'Nintendo Switch',
    files: [
      { fileName: 'prod.keys', description: 'Decryption keys (prod.keys)', required: true },
      { fileName: 'title.keys', description: 'Decryption keys (title.keys)', required: true },
    ],
  },
  {
    systemCode: 'XBOX',
    systemName: 'Microsoft Xbox',
    files: [
      {
        fileName: 'mcpx_1.0.bin',
        description: 'Xbox MCPX Boot ROM',
        required: true,
        alternateNames: ['mcpx.bin', 'mcpx/mcpx_1.0.bin', 'mcpx/mcpx.bin'],
      },
      {
        fileName: 'Complex_4627.bin',
        description: 'Xbox Flash ROM (Complex 4627)',
        required: true,
        alternateNames: ['Complex_4627v1.03.bin', 'bios/Complex_4627.bin', 'bios/Complex_4627v1.03.bin'],
      },
      {
        fileName: 'xbox_hdd.qcow2',
        description: 'Xbox hard disk image',
        required: true,
        alternateNames: ['xemu_hdd.qcow2', 'hdd/xbox_hdd.qcow2', 'hdd/xemu_hdd.qcow2'],
      },
    ],
  },
  {
    systemCode: 'X68000',
    systemName: 'Sharp X68000',
    files: [
      { fileName: 'cgrom.dat', description: 'X68000 CG ROM', required: true },
      { fileName: 'iplrom.dat', description: 'X68000 IPL ROM', required: true, alternateNames: ['iplrom30.dat'] },
    ],
  },
  {
    systemCode: 'WII',
    systemName: 'Nintendo Wii',
    files: [{ fileName: 'dolphin-emu/Sys/totaldb.dsy', description: 'Wii System', required: true }],
  },
]

/** Systems without a row need no such files. */
export const BIOS_REQUIREMENTS: Readonly<Partial<Record<SystemCodeType, BiosRequirement>>> = Object.fromEntries(
  ROWS.map((row) => [row.systemCode, row]),
)
