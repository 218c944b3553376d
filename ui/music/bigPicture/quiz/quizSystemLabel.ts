/**
 * Gives a system code the name that players read: codes whose name can't be derived from their
 * letters are looked up here, several spellings leading to one name, and the rest are reshaped by
 * the function below.
 */
const QUIZ_SYSTEM_NAMES: Record<string, string> = {
  GB: 'Game Boy',
  GAMEBOY: 'Game Boy',
  GBC: 'Game Boy Color',
  GAMEBOYCOLOR: 'Game Boy Color',
  GG: 'Game Gear',
  GAMEGEAR: 'Game Gear',
  SMS: 'Master System',
  MASTERSYSTEM: 'Master System',
  N64: 'Nintendo 64',
  PCE: 'PC Engine',
  PCENGINE: 'PC Engine',
  PCECD: 'PC Engine CD',
  PCENGINECD: 'PC Engine CD',
  PS1: 'PlayStation',
  PS2: 'PlayStation 2',
  SEGACD: 'Sega CD',
}

/**
 * COMMODORE_64 isn't in the table, so it becomes "commodore 64" and then "Commodore 64". NES
 * becomes "Nes" the same way. The lookup is exact, so a code in small letters misses the table.
 */
export const quizSystemLabel = (code: string): string =>
  QUIZ_SYSTEM_NAMES[code] ??
  code
    .replaceAll('_', ' ')
    .toLowerCase()
    .replace(/\b\w/g, (letter) => letter.toUpperCase())
