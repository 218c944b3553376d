// Drawn for this program.
import { lettersRead, type Shades, type SpriteSet } from '../kit/letterSprite'

/**
 * Each drawing is text, one character per cell and one line per row; the handgun has 12 rows of 16
 * characters. Small letters stand for fixed colours listed in `letters` below. The capitals A, B,
 * C and H are not listed there, because their colours differ from sprite to sprite and come from
 * `metalGearShades`. A full stop has no colour in either place. The keys are looked up as plain
 * strings by the weapon, item and marker tables, so renaming one here means changing its `sprite`
 * or `silencedSprite` there too.
 */
const small = {
  handgun: `
.CCCCCCCCCCCCC..
.HHHHHHHHHHHHCC.
.AAAAAAAAAAAAAA.
.AAAAAAAAAAAAAA.
.BBBBBBBAAAAAAA.
.......B.BBAAAA.
.......B.BBbbbb.
........BBBbbbb.
..........bbbbb.
..........bbbbb.
.........bbbbb..
.........BBBBB..`,
  handgun_s: `
........CCCCCCC.
kkkkkkkkHHHHHHHC
ddddddddAAAAAAAA
ddddddddAAAAAAAA
kkkkkkkkBBBAAAAA
..........B.AAAA
..........B.bbbb
...........Bbbbb
............bbbb
............bbbb
...........bbbb.`,
  smg: `
....CCCCCCCC....
HHHHHHHHHHHHHHC.
AAAAAAAAAAAAAAAA
.BBAAAAAAAAAAA.A
...BAAABBAAB...A
....AAA..bbb...A
....AAA..bbb..AA
....AAA..bbb....
....CAA.........
....CAA.........
....BBB.........`,
  smg_s: `
.......CCCCCC...
kkkkkkHHHHHHHHC.
ddddddAAAAAAAAAA
kkkkkkAAAAAAAA.A
......BAABBAB..A
......AA..bbb..A
......AA..bbb.AA
......AA..bbb...
......CA........
......BB........`,
  glauncher: `
CCCCCCCC........
AAAAAAAACCCCCC..
AHHHHHHAAAAAAACC
AAAAAAAAAAAAAAAA
BBBBBBBBBBAABBBB
....BBBB..BB.BBB
.....BB...bb..BB
..........bb....
..........bb....`,
  rlauncher: `
..............CC
CC..........CCAA
AACCCCCCCCCCAAAA
AAHHHHHHHHHHAAAA
AAAAAAAAAAAAAAAA
AABBBBBBBBBBAAAA
BB...BB..BB.BBAA
.....bb..BB...BB
.....bb.........
.....bb.........`,
  mine: `
......CCCC......
......ArrA......
...CCCAAAACCC...
..CHHHHHHHHHHC..
.CAAAAAAAAAAAAC.
.AAAAAAAAAAAAAA.
.BAABBAABBAABBA.
.BBBBBBBBBBBBBB.
..BBBBBBBBBBBB..`,
  plastic: `
.......rr.......
......r..g......
..AAAArAAgAAAA..
.AHHHHddddHHHHA.
.AAAAAdrrdAAAAA.
.AAAAAddddAAAAA.
.CCCCCCCCCCCCCC.
.AHHHHHHHHHHHHA.
.AAAAAAAAAAAAAA.
.BBBBBBBBBBBBBB.`,
  missile: `
CC..........HH..
CCC.......HHAAA.
.CCAAAAAAAAAAACC
.CAHHHHHHHHHACCC
.CAAAAAAAAAAACCC
.CCBBBBBBBBBBBCC
CCC.......BBBBB.
CC..........BB..`,
  fist: `
....AAAAAAAA....
...AHAHAHAHAA...
...AAAAAAAAAA...
..AABABABABAAA..
..AAAAAAAAAAAA..
..AAAAAAAAAAAA..
...ABBBBAAAAA...
....AAAAAAAA....
....CCCCCCCC....
....CCCCCCCC....
....CCCCCCCC....`,
  card: `
.AAAAAAAAAAAAAA.
.AHHHHHHHHHHHHA.
.AyyHHHHHHHHHHA.
.AyyHHHHHHHHHHA.
.AHHHHHHHHHHHHA.
.ABBBBBBBBBBBBA.
.ABBBBBBBBBBBBA.
.AHHHHHHHHHHHHA.
.AAAAAAAAAAAAAA.`,
  gasmask: `
....AAAAAAAA....
...AAAAAAAAAA...
..AACCCCCCCCAA..
..ACwwwAAwwwCA..
..ACwkkAAkkwCA..
..ACwwwAAwwwCA..
..AAAAAAAAAAAA..
...AABddddBAA...
....BdssssdB....
....BdsddsdB....
.....dssssd.....
......dddd......`,
  binoc: `
..CCCC....CCCC..
.CHHAAC..CHHAAC.
.AHAAAABBAHAAAA.
.AAAAAABBAAAAAA.
.AAAAAABBAAAAAA.
.BAAAAB..BAAAAB.
.dssssd..dssssd.
.dswwsd..dswwsd.
..dddd....dddd..`,
  box: `
...AAAAAAAAAAAA.
..AHHHCCHHHHHAB.
.AAAAACCAAAAABB.
.AHHHHCCHHHHHBB.
.AAAAACCAAAAABB.
.AAAAACCAAAAABB.
.AAAAAAAAAAAABB.
.AAkAkkAAAAAABB.
.AAAAAAAAAAAAB..
.AAAAAAAAAAAA...`,
  blastsuit: `
.....AAAAAA.....
....AHddddHA....
....AAddddAA....
.....AAAAAA.....
..AAAAAAAAAAAA..
.AAHHAAAAAAHHAA.
.AA.AAAyyAAA.AA.
.AA.AAAyyAAA.AA.
.CC.AAAAAAAA.CC.
....AABBBBAA....
....AAA..AAA....
....AAA..AAA....
....CCC..CCC....`,
  uniform: `
...AA.CBBC.AA...
..AAAACBBCAAAA..
.AAHAAACCAAAHAA.
.AAAAAAAAAAAAAA.
.AA.AAACCAAA.AA.
.AA.ACCAACCA.AA.
.AA.AAACCAAA.AA.
.AA.AAAAAAAA.AA.
.tt.BBByyBBB.tt.
....AAAAAAAA....
....AAA..AAA....`,
  goggles: `
AA............AA
.AAAAAAAAAAAAAA.
AACHHHHAAHHHHCAA
AACrrrrAArrrrCAA
.ACrowrAArowrCA.
.ACrrrrAArrrrCA.
.AACCCCBBCCCCAA.
..BBBB....BBBB..`,
  glove: `
....A.AA.AA.....
...AHAHAAHAA....
...AAAAAAAAA.A..
...AAAAAAAAAAHA.
...AAAAAAAAAAAA.
...ABABABABAAA..
...AAAAAAAAAA...
....AAAAAAAA....
....BBBBBBBB....
....AHAAAAAA....
....AAAAAAAA....
....BBBBBBBB....`,
  minedet: `
............AA..
...........AAA..
..........AA....
.........AA.....
........AA......
.......AA.......
......AA........
..CCCCAACC......
.CHHHHHHHHC.....
.AAAAAAAAAA.....
.AArrAAAAAA.....
..BBBBBBBB......`,
  armor: `
..AAA......AAA..
..AHAA....AAAA..
..AHAAA..AAAAA..
..AHAAAAAAAAAA..
..AAAAAAAAAAAA..
..ABBBBAABBBBA..
..AAAAAAAAAAAA..
..AAAAAAAAAAAA..
..ABBBBAABBBBA..
..AAAAAAAAAAAA..
...AAAAAAAAAA...`,
  antenna: `
.......rr.......
.......AA.......
..C....AA....C..
..CC...AA...CC..
...CCC.AA.CCC...
....HCCAACCC....
......AAAA......
.......AA.......
.......AA.......
......AAAA......
.....AAAAAA.....
....BBBBBBBB....`,
  antidote: `
......dddd......
......dddd......
.......ss.......
......wwww......
.....wAAAAw.....
....wAAHAAAw....
....wAHAAAAw....
....wAwwwwAw....
....wAwrrwAw....
....wAwwwwAw....
....wAAAAAAw....
.....wwwwww.....`,
  flashlight: `
..........AA.yy.
.........AAAyyyy
CCCCCCCCCAAAyyww
HHHHHHHHHHAAyyww
AAAAArAAAAAAyyww
BBBBBBBBBAAAyyww
.........AAAyyyy
..........AA.yy.`,
  compass: `
.....AAAAAA.....
...AAwwwwwwAA...
..AwwwwwwwrwwA..
..AwwwwwwrrwwA..
.AwwwwwwrrwwwwA.
.AwwwwwrkwwwwwA.
.AwwwwwksswwwwA.
.AwwwwssswwwwwA.
..AwwsswwwwwwA..
..AwwswwwwwwwA..
...AAwwwwwwAA...
.....AAAAAA.....`,
  oxygen: `
......dddd......
.....dd..dd.....
....AAA..AAA....
...AHAA..AHAA...
...AHAA..AHAA...
...AHAAddAHAA...
...AHAA..AHAA...
...AHAA..AHAA...
...AHAAddAHAA...
...AHAA..AHAA...
...ABBB..ABBB...
....BBB..BBB....`,
  transmitter: `
...........d....
...........d....
...r.......d....
..AAAAAAAAAAAA..
..AHHHHHHHHHHA..
..AArrAAAddddA..
..AArrAAAdggdA..
..AAAAAAAddddA..
..AAdAdAAAAAAA..
..AAAAAAAAAAAA..
..BBBBBBBBBBBB..`,
  ration: `
...wwwwwwwwww...
..wssssssssssw..
..AwwwwwwwwwwA..
..AHAAAAAAAAAA..
..AHwwwwwwwwAA..
..AHwrrwwrrwAA..
..AHwwwwwwwwAA..
..AHAAAAAAAAAA..
..AHAAAAAAAAAA..
..BBBBBBBBBBBB..
...ssssssssss...`,
  star: `
.......yy.......
......yyyy......
......yyyy......
yyyyyyywyyyyyyyy
.yyyyywwyyyyyyy.
..yyyyyyyyyyyy..
...yyyyyyyyyy...
...yyyyyyyyyy...
..yyyyyooyyyyy..
..yyyo....oyyy..
.yyo........oyy.`,
  life: `
................
......AAAA......
......AwwA......
......AwwA......
...AAAAwwAAAA...
...AwwwwwwwwA...
...AwwwwwwwwA...
...AAAAwwAAAA...
......AwwA......
......AwwA......
......AAAA......`,
  hostage: `
......bbbb......
..t...tttt...t..
..tt..tttt..tt..
...AA..tt..AA...
....AAAAAAAA....
.....AAAAAA.....
.....AAAAAA.....
.....AssssA.....
.....BBBBBB.....
.....BB..BB.....
.....BB..BB.....
.....kk..kk.....`,
  flag: `
...s............
...srrrrrrr.....
...srrrrrrrrr...
...srrrrrrrrrr..
...srrrrrrrr....
...srrrrrr......
...s............
...s............
...s............
..sss...........`,
  crate: `
.AAAAAAAAAAAAAA.
.AHHHHHHHHHHHHA.
.AHBAAAAAAAABHA.
.AHABAAAAAABAHA.
.AHAABAAAABAAHA.
.AHAAABAABAAAHA.
.AHAAAABBAAAAHA.
.AHAAABAABAAAHA.
.AHAABAAAABAAHA.
.AHABAAAAAABAHA.
.AHHHHHHHHHHHHA.
.AAAAAAAAAAAAAA.`,
  elev: `
.AAAAAAAAAAAAAA.
.AHHHHHAAHHHHHA.
.AHHgHHAAHHHHHA.
.AHgggHAAHHHHHA.
.AgggggAArrrrrA.
.AHHgHHAAHrrrHA.
.AHHgHHAAHHrHHA.
.AHHHHHAAHHHHHA.
.AHHHHHAAHHHHHA.
.AAAAAAAAAAAAAA.`,
  truck: `
AAAAAAAAAA......
AHHHHHHHHA.AAA..
AAAAAAAAAA.AssA.
AAAAAAAAAAAAssAA
AAAAAAAAAAAAAAAA
BBBBBBBBBBBBBBBy
.kkkBBBBBkkkBBBB
.kskk...kksk....
..kk.....kk.....`,
  mgear: `
....CCCCCCCC....
...CHHHHHHHHC...
..AAAArrrrAAAA..
.AAAAAAAAAAAAAA.
CCAA.AAAAAA.AACC
CCAA.BBBBBB.AACC
.AA...AAAA...AA.
.....AAAAAA.....
....AAA..AAA....
....AA....AA....
....AA....AA....
...CCCC..CCCC...
...BBBB..BBBB...`,
}

/**
 * The drawings are read once, when the module loads, and keep their names. `letters` holds for the
 * whole set: a new value for `r` recolours the lamp of the mine, the cross on the ration and the
 * lenses of the goggles together. A colour that should differ for a single sprite therefore
 * belongs in `SHADES`. Any small letter used in a new drawing needs an entry here; the capitals
 * stay out, since one fixed colour could not serve both a steel gun and an olive mine.
 */
export const metalGearSprites: SpriteSet = {
  outline: '#030402',
  letters: {
    k: '#000000',
    d: '#3c3c3c',
    s: '#bcbcbc',
    w: '#fcfcfc',
    t: '#f0bc8c',
    r: '#d82800',
    y: '#fcbc3c',
    g: '#58d854',
    b: '#7c4c1c',
    o: '#fc7c18',
  },
  small: Object.fromEntries(Object.entries(small).map(([name, rows]) => [name, lettersRead(rows)])),
}

/**
 * Four colours, as many as the drawings have capital letters. Their places in the list carry the
 * meaning, so a new set has to keep the order; in this one and the next the second is the darkest
 * and the fourth the lightest. This set also serves the sprites that `SHADES` does not name, so
 * changing it alters the guns, the binoculars and the antenna alike.
 */
const STEEL: Shades = ['#4c4c54', '#26262c', '#7c7c84', '#a8a8b4']
/**
 * Shared by the seven sprites named at the top of `SHADES`; a change here reaches them all.
 */
const OLIVE: Shades = ['#3c4c24', '#283418', '#6c7c3c', '#9cac5c']

/**
 * The olive group is spread in first, so an entry written out below it would win if a name stood
 * in both. At present no name does. Sprites that are to stay steel are simply left out, which
 * `Partial` makes visible in the type: a lookup may give undefined and has to be handled. Where
 * the second and third colours are equal, as for the ration, the compass or the crate, the drawing
 * has no C cells. Before C is added to such a drawing, its entry should get a third colour of its
 * own.
 */
const SHADES: Readonly<Partial<Record<string, Shades>>> = {
  ...Object.fromEntries(
    ['glauncher', 'rlauncher', 'mine', 'gasmask', 'armor', 'uniform', 'truck'].map((name) => [name, OLIVE]),
  ),
  fist: ['#f0bc8c', '#b0784c', '#3c4c24', '#fce0c0'],
  missile: ['#bcbcbc', '#7c7c84', '#d82800', '#fcfcfc'],
  plastic: ['#d8c48c', '#8c7844', '#5c4c24', '#f4e8c0'],
  ration: ['#4c7c34', '#2c4c1c', '#2c4c1c', '#8cb45c'],
  antidote: ['#3cb850', '#2c7c3c', '#2c7c3c', '#a8f0a8'],
  compass: ['#c89838', '#8c6420', '#8c6420', '#fcd878'],
  oxygen: ['#3c8cd8', '#2c5c9c', '#2c5c9c', '#a8d8fc'],
  blastsuit: ['#c87820', '#8c4c10', '#5c3408', '#f4b45c'],
  transmitter: ['#7c3434', '#4c1c1c', '#4c1c1c', '#b86060'],
  box: ['#b8843c', '#7c5420', '#e8d8a8', '#d8a860'],
  card: ['#2c64a8', '#5c9cd8', '#5c9cd8', '#e8f0fc'],
  life: ['#d82800', '#8c1c00', '#8c1c00', '#fcfcfc'],
  hostage: ['#6c8cc0', '#3c4c74', '#3c4c74', '#a8c0e8'],
  crate: ['#a87838', '#6c4818', '#6c4818', '#d0a058'],
  elev: ['#4c5864', '#343c44', '#343c44', '#8c98a4'],
  glove: ['#8c94a4', '#4c5464', '#4c5464', '#d0d8e4'],
}

/**
 * Gives colours for any name, known or not, so a caller need not check. The name must match
 * exactly: `smg_s` is looked up as itself and not as `smg`. If a gun gets its own entry, its
 * silenced drawing needs one as well, or the two will differ in colour as soon as the silencer is
 * on.
 */
export const metalGearShades = (sprite: string): Shades => SHADES[sprite] ?? STEEL
