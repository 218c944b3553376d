// Games as players' files are called in the two usual schemes: "Title (Region) (Rev 1)", and "Title v1.1 (Year)(Maker)(Country)",
// where the version stands outside the brackets.
import { expect, test } from 'vitest'
import { titleAdjust } from '../../common/library/titleAdjust'
import type { CatalogTitleRow, UserFile } from '../../common/records'
import { titleCatalogCreate, titleMatchGet } from './catalogTitleMatcher'

/**
 * The first text of a row is the title in the catalogue, the others are file names that must lead
 * to it; some rows have just one. All titles stand in the same catalogue, so a new row is also a
 * new rival for the rest: "Mega Man X" must not end at "Mega Man X2", nor "Golden Axe" at "Golden
 * Axe II". Two titles that adjust to the same text cannot both be found, since the exact map keeps
 * one entry for each adjusted title.
 */
const games: [title: string, ...fileNames: string[]][] = [
  ['3 Ninjas Kick Back', '3 Ninjas Kick Back (USA)', '3 Ninjas Kick Back (1994)(Sony Imagesoft)(US)'],
  ['ActRaiser 2', 'ActRaiser 2 (USA)', 'ActRaiser 2 (1993)(Enix)(US)[!]'],
  ['Aladdin', 'Aladdin (USA) (Rev 1)', 'Aladdin Rev 1 (1993)(Sega)(US)'],
  ['Alien 3', 'Alien 3 (USA, Europe)', 'Alien 3 Rev 1 (1992)(Arena)(US)'],
  ['Alien Storm', 'Alien Storm (World)', 'Alien Storm (1991)(Sega)(JP-EU)'],
  ['Altered Beast', 'Altered Beast (USA, Europe)', 'Altered Beast v1.1 (1988)(Sega)(US)'],
  ['Another World', 'Another World (Europe)', 'Another World v1.0 (1992)(Virgin)(EU)(M3)'],
  ['Beyond Oasis', 'Beyond Oasis (USA)', 'Beyond Oasis (1995)(Sega)(US)'],
  ['Castlevania: Bloodlines', 'Castlevania - Bloodlines (USA)', 'Castlevania - Bloodlines (1994)(Konami)(US)'],
  ['Chrono Trigger', 'Chrono Trigger (USA)', 'Chrono Trigger (1995)(Square)(US)'],
  ['Columns', 'Columns (World)', 'Columns Rev 0 (1990)(Sega)(JU)'],
  ['Comix Zone', 'Comix Zone (USA)', 'Comix Zone (1995)(Sega)(US)'],
  ['Contra: Hard Corps', 'Contra - Hard Corps (USA, Korea)', 'Contra - Hard Corps (1994)(Konami)(US)'],
  ['Donkey Kong Country', 'Donkey Kong Country (USA) (Rev 2)', 'Donkey Kong Country v1.2 (1994)(Nintendo)(US)'],
  ["Donkey Kong Country 2: Diddy's Kong Quest", "Donkey Kong Country 2 - Diddy's Kong Quest (USA) (En,Fr)"],
  ['Dr. Mario', 'Dr. Mario (World)', 'Dr. Mario v1.1 (1990)(Nintendo)(JU)'],
  ['Dune: The Battle for Arrakis', 'Dune - The Battle for Arrakis (USA)'],
  ['Earthworm Jim 2', 'Earthworm Jim 2 (USA)', 'Earthworm Jim 2 (1995)(Playmates)(US)'],
  ['Ecco: The Tides of Time', 'Ecco - The Tides of Time (USA)', 'Ecco - The Tides of Time (1994)(Sega)(US)'],
  ['F-Zero', 'F-ZERO (USA)', 'F-Zero (1991)(Nintendo)(US)'],
  ['Final Fantasy III', 'Final Fantasy III (USA) (Rev 1)', 'Final Fantasy III v1.1 (1994)(Square)(US)'],
  ['Flashback: The Quest for Identity', 'Flashback - The Quest for Identity (USA) (En,Fr)'],
  ['Gauntlet IV', 'Gauntlet IV (USA, Europe) (En,Ja) (September 1993)', 'Gauntlet IV (1993)(Tengen)(US)(en-ja)'],
  ['Ghouls ’n Ghosts', "Ghouls 'n Ghosts (USA, Europe) (Rev A)", "Ghouls 'n Ghosts Rev A (1989)(Sega)(US)"],
  ['Golden Axe', 'Golden Axe (World) (Rev A)', 'Golden Axe v1.1 (1989)(Sega)(JU)'],
  ['Golden Axe II', 'Golden Axe II (World)', 'Golden Axe II (1991)(Sega)(JUE)'],
  ['Gunstar Heroes', 'Gunstar Heroes (USA)', 'Gunstar Heroes (1993)(Sega)(US)[b]'],
  ['Kid Chameleon', 'Kid Chameleon (USA, Europe)', 'Kid Chameleon (1992)(Sega)(US)'],
  ["Kirby's Dream Land", "Kirby's Dream Land (USA, Europe)", "Kirby's Dream Land (1992)(Nintendo)(US)"],
  ['Landstalker', 'Landstalker (USA)', 'Landstalker (1993)(Sega)(US)'],
  ['Lemmings', 'Lemmings (USA) (v1.1)', 'Lemmings v1.1 (1992)(Sunsoft)(US)'],
  ['Mega Man X', 'Mega Man X (USA) (Rev 1)', 'Mega Man X v1.1 (1994)(Capcom)(US)'],
  ['Mega Man X2', 'Mega Man X2 (USA)', 'Mega Man X2 (1995)(Capcom)(US)'],
  ['Micro Machines 2: Turbo Tournament', 'Micro Machines 2 - Turbo Tournament (Europe) (J-Cart)'],
  ['Mortal Kombat', 'Mortal Kombat (World) (v1.1)', 'Mortal Kombat v1.1 (1993)(Acclaim)(US)'],
  ['Mortal Kombat II', 'Mortal Kombat II (World)', 'Mortal Kombat II (1994)(Acclaim)(US)'],
  ['NBA Jam', 'NBA Jam (USA, Europe) (Rev 1)', 'NBA Jam v1.1 (1994)(Acclaim)(US)'],
  ['Phantasy Star II', 'Phantasy Star II (USA, Europe) (Rev A)', 'Phantasy Star II Rev A (1990)(Sega)(US)'],
  ['Phantasy Star IV', 'Phantasy Star IV (USA)', 'Phantasy Star IV (1995)(Sega)(US)'],
  ['Pilotwings', 'Pilotwings (USA)', 'Pilotwings (1991)(Nintendo)(US)'],
  [
    'Pokemon Blue Version',
    'Pokemon - Blue Version (USA, Europe) (SGB Enhanced)',
    'Pokemon Blue Version (1998)(Nintendo)(US)',
  ],
  ['Pokemon Yellow Version: Special Pikachu Edition', 'Pokemon - Yellow Version - Special Pikachu Edition (USA)'],
  ['Prince of Persia', 'Prince of Persia (USA)', 'Prince of Persia (1993)(Domark)(EU)'],
  ['Ranger X', 'Ranger-X (USA)', 'Ranger X (1993)(Sega)(US)'],
  ['Ristar', 'Ristar (USA, Europe) (September 1994)', 'Ristar (1995)(Sega)(US-EU)'],
  [
    'RoboCop Versus The Terminator',
    'RoboCop Versus The Terminator (USA)',
    'Robocop versus The Terminator (1993)(Virgin)(US)',
  ],
  ['Rocket Knight Adventures', 'Rocket Knight Adventures (USA)', 'Rocket Knight Adventures (1993)(Konami)(US)'],
  ['Secret of Mana', 'Secret of Mana (USA)', 'Secret of Mana (1993)(Square)(US)'],
  ['Shining Force II', 'Shining Force II (USA)', 'Shining Force II (1994)(Sega)(US)'],
  ['Shinobi III: Return of the Ninja Master', 'Shinobi III - Return of the Ninja Master (USA)'],
  ['SimCity', 'SimCity (USA)', 'Sim City (1991)(Nintendo)(US)'],
  ['Sonic & Knuckles', 'Sonic & Knuckles (World)', 'Sonic & Knuckles (1994)(Sega)(JUE)'],
  ['Sonic the Hedgehog', 'Sonic The Hedgehog (USA, Europe)', 'Sonic the Hedgehog Rev 0 (1991)(Sega)(US-EU)'],
  ['Sonic the Hedgehog 2', 'Sonic The Hedgehog 2 (World) (Rev A)', 'Sonic the Hedgehog 2 Rev A (1992)(Sega)(JUE)'],
  ['Space Harrier II', 'Space Harrier II (World)', 'Space Harrier II (1988)(Sega)(JUE)'],
  ['Splatterhouse 3', 'Splatterhouse 3 (USA)', 'Splatterhouse 3 (1993)(Namco)(US)'],
  ['Star Fox', 'Star Fox (USA) (Rev 2)', 'Star Fox v1.2 (1993)(Nintendo)(US)'],
  [
    'Street Fighter II Turbo',
    'Street Fighter II Turbo (USA) (Rev 1)',
    'Street Fighter II Turbo v1.1 (1993)(Capcom)(US)',
  ],
  ['Streets of Rage', 'Streets of Rage (World) (Rev A)', 'Streets of Rage Rev A (1991)(Sega)(JUE)'],
  ['Streets of Rage 2', 'Streets of Rage 2 (USA)', 'Streets of Rage 2 (1992)(Sega)(US)'],
  ['Strider', 'Strider (USA, Europe)', 'Strider (1990)(Sega)(US-EU)'],
  ['Super Hang-On', 'Super Hang-On (World) (Rev A)', 'Super Hang-On Rev A (1989)(Sega)(JUE)'],
  ['Super Mario World', 'Super Mario World (USA)', 'Super Mario World (1991)(Nintendo)(US)'],
  ["Super Mario World 2: Yoshi's Island", "Super Mario World 2 - Yoshi's Island (USA) (Rev 1)"],
  ['Super Metroid', 'Super Metroid (Japan, USA) (En,Ja)', 'Super Metroid (1994)(Nintendo)(JU)'],
  ['Super Street Fighter II', 'Super Street Fighter II (USA)', 'Super Street Fighter II v1.1 (1994)(Capcom)(US)'],
  ['Tetris', 'Tetris (World) (Rev 1)', 'Tetris v1.1 (1989)(Nintendo)(JUE)'],
  ['Tetris Attack', 'Tetris Attack (USA) (En,Ja)', 'Tetris Attack (1996)(Nintendo)(US)'],
  ['The Addams Family', 'Addams Family, The (USA)', 'Addams Family, The (1992)(Ocean)(US)'],
  [
    'The Adventures of Batman & Robin',
    'Adventures of Batman & Robin, The (USA)',
    'Adventures of Batman and Robin, The (1995)(Sega)(US)',
  ],
  ['The Jungle Book', 'Jungle Book, The (USA)', 'Jungle Book, The Rev 1 (1994)(Virgin)(US)'],
  [
    "The Legend of Zelda: Link's Awakening",
    "Legend of Zelda, The - Link's Awakening (USA, Europe) (Rev 2)",
    "Legend of Zelda, The - Link's Awakening v1.2 (1993)(Nintendo)(US)",
  ],
  ['The Legend of Zelda: A Link to the Past', 'Legend of Zelda, The - A Link to the Past (USA)'],
  ['The Lion King', 'Lion King, The (World)', 'Lion King, The (1994)(Virgin)(US)'],
  ['The Ooze', 'Ooze, The (USA)', 'Ooze, The v0.9 (1995)(Sega)(US)(beta)'],
  ['Thunder Force III', 'Thunder Force III (Japan, USA)', 'Thunder Force III (1990)(Technosoft)(JU)'],
  ['ToeJam & Earl', 'ToeJam & Earl (World) (Rev A)', 'Toe Jam & Earl v1.1 (1991)(Sega)(JUE)'],
  ['Toy Story', 'Toy Story (USA)', 'Toy Story (1995)(Sega)(US)'],
  ['Truxton', 'Truxton (World)', 'Truxton (1989)(Sega)(JUE)[!]'],
  ['Vectorman', 'Vectorman (USA, Europe)', 'Vectorman (1995)(Sega)(US-EU)'],
  ['Virtua Racing', 'Virtua Racing (USA)', 'Virtua Racing Rev B (1994)(Sega)(US)'],
  ['Wario Land: Super Mario Land 3', 'Wario Land - Super Mario Land 3 (World)'],
  [
    'Wonder Boy in Monster World',
    'Wonder Boy in Monster World (USA, Europe)',
    'Wonder Boy in Monster World (1992)(Sega)(US-EU)',
  ],
  [
    'World of Illusion Starring Mickey Mouse and Donald Duck',
    'World of Illusion Starring Mickey Mouse and Donald Duck (USA)',
  ],
  ['X-Men', 'X-Men (USA)', 'X-Men (1993)(Sega)(US)'],
  ['Zero Tolerance', 'Zero Tolerance (USA, Europe)', 'Zero Tolerance (1994)(Accolade)(US-EU)'],
  ['Zombies Ate My Neighbors', 'Zombies Ate My Neighbors (USA)', 'Zombies Ate My Neighbors (1993)(Konami)(US)'],
]
/** The catalogue lacks these games but has others with similar names. Of "Yellow Version" it only has the long name. */
const others = [
  'Pokemon Yellow Version (1999)(Nintendo)(US)',
  'Pokemon Red Version (1998)(Nintendo)(US)',
  'Golden Axe III (1993)(Sega)(JP)',
  'Mortal Kombat 3 Rev 1 (1995)(Williams)(US)',
  'Sonic the Hedgehog 3 (1994)(Sega)(US)',
]

/**
 * Built once and used for all lookups. A wanted title of more than 32 letters writes to the
 * `carries` of the fuzzy index, but its first part fills them anew for each compared title before
 * the next part reads them, so no lookup affects a later one.
 */
const catalog = titleCatalogCreate(
  games.map(([title], index): CatalogTitleRow => {
    // The position in `games` serves as the id, so that `titleFound` can get from a match back to
    // its row.
    const id = String(index)
    // All entries are released and have no parent title, so between fuzzy candidates the
    // percentage decides, and after it the id. Ids compare as text there: "10" comes before "9".
    // Because `titleCompare` is the adjusted `title`, the index reads the numbers of a game from
    // the title as written and not from the adjusted one.
    return { id, gameId: id, title, titleCompare: titleAdjust(title), releaseType: 'RELEASED' }
  }),
)
/**
 * Takes the whole file name as the title, with its region, year and maker, and returns the
 * catalogue title of the matched game, or null without a match. Nothing is cut off here, so both
 * naming schemes are left entirely to `titleMatchGet`.
 */
const titleFound = (title: string) => {
  // The record has only the fields that this test needs. `gameId` starts as null and gets a value
  // through the callback, which `titleMatchGet` calls only after a candidate has reached the
  // lowest accepted percentage. That is how a match differs from a miss.
  const { gameId } = titleMatchGet(catalog, { title, gameId: null } as UserFile, (entry) => ({ gameId: entry.gameId }))
  // Only null means a miss. An undefined `gameId` would become the index NaN and throw here, so
  // the record above must set the field.
  return gameId === null ? null : games[Number(gameId)]![0]
}

// The two halves pull in opposite directions. Looser matching helps the file names of the first
// half but lets the second half find wrong games, and stricter matching does the reverse, so a
// change to a limit or to the title clean-up has to satisfy both.
test('files of both naming schemes find their game, and none finds another', () => {
  // Makes one pair for each file name. The row of "Aladdin" gives "Aladdin (USA) (Rev 1)" with
  // "Aladdin" and "Aladdin Rev 1 (1993)(Sega)(US)" with "Aladdin".
  const wanted = games.flatMap(([title, ...names]) => names.map((name) => [name, title]))
  // Comparing all pairs at once lets a failure show every file name that went wrong, beside the
  // title it found, or null if it found none.
  expect(wanted.map(([name]) => [name, titleFound(name!)])).toEqual(wanted)
  // A found title is a text with letters and passes the filter, while null does not, so a failure
  // lists the names that wrongly found a game. "Sonic the Hedgehog 3" differs from part 2 in one
  // digit, which is why near spelling is not enough and the search also gets the numbers. For
  // "Pokemon Yellow Version" the long name that continues it goes before the closer "Pokemon Blue
  // Version", and its percentage must then be too low for a match.
  expect(others.filter(titleFound)).toEqual([])
})
