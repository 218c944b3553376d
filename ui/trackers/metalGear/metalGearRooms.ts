// Where in Outer Heaven a room lies, by its number in the game.
const ROOMS = `
00 Jungle Area 1
01-05 Building #1: 1F
06 Jungle Area 1
07-09 Building #1: 1F
0a Jungle Area 1
0b-0f Building #1: 1F
10-13 Building #1: 2F
14 Building #1: 2F Machine-Gun Kid
15-1b Building #1: 2F
1c Building #1: 3F
1d Building #1: 3F Gas Room
1e-24 Building #1: 3F
25 Building #1: 3F High Voltage Floor
26-27 Building #1: 3F
28-31 Building #1: Roof
32 Building #1: Roof Twin Shot
33-35 Building #1: Roof
36-38 Building #4
39 Building #4 Shotgunner
3a-3b Building #4
3c-3f Jungle Area 1
40 Building #1: Back Entrance
41-42 Jungle Area 2
43 Jungle Area 2 Tank
44 Jungle Area 2: Minefield
45 Building #2: Entrance
46 Building #2: 1F
47 Building #2: 1F Bulldozer
48-4e Building #2: 1F
4f-52 Building #2: 2F
53 Building #2: 2F Arnold
54-57 Building #2: 2F
58-5c Building #2: Roof
5d Building #5
5e Building #5 Gas Room
5f Building #5 Fire Trooper
60-62 Building #5 Gas Room
63 Building #5
64-65 Building #5 Gas Room
66 Building #2: Back Entrance
67 Jungle Area 3
68 Building #3: Front Entrance
69-6b Building #2-3: Aqueduct
6c-6d Building #3
6e Building #2: 1F High Voltage Floor
6f Building #3
70 Building #3 Gas Room
71 Building #3
72 Building #3 Gas Room
73 Building #3
74 Building #3: High Voltage Floor
75 Building #1: Front Entrance
76 Building #3 Supercomputer
77 Building #3 Enemy Commander
78-79 Jungle Area 1
7a Building #4 Card #3
7b-7d Building #1-2 Underground Tunnel
7e Rations
7f Building #1: Front Entrance
80 Jungle Area 1
81 Building #1 Roof Cell
82 Building #1 1F: Handgun
83 Trap
84 Building #1 1F: Landmines
85 Building #1: Roof Dr Pettrovich's Cell
86 Building #1: 1F Cell
87 Building #1: 1F Gas Mask
88 Building #1: 1F Cell
89 Building #1: 1F Submachine Gun
8a Building #1: Back Entrance Card 4
8b Building #1: 2F Infrared Goggles
8c Building #1: 2F Landmines
8d Building #1: 2F Trap Room
8e Building #1: 2F Ammo, P. Explosives
8f Building #1: 2F Iron Glove
90-91 Building #1: 2F Cell
92 Building #1: 3F Cell
93 Building #1: 3F RC Missiles
94 Building #1: 3F Cell
95 Building #1: 3F Ammo
96 Building #1: 3F Silencer
97 Building #1: 3F Grenade Launcher
98 Building #1: 3F Cell
99 Building #1: 3F P. Explosives
9a Building #2: Roof
9c Building #1: 3F Cardboard Box
9d Building #1: 3F Card #2
9e Building #1: 3F Rations
9f Building #1: 3F Cell
a0 Building #1: Roof Mine Detector
a1 Building #1: Roof Cell
a2 Building #1: Roof Ammo
a4 Building #4 Grey Fox Cell
a5 Building #4 Solitary Cell
a6 Building #4 Empty Cell
a7 Building #4 Ellen's Cell
a8 Building #4 Weapons & Equipment
a9 Building #4 Uniform
aa Building #4 Bomb-Blast Suit
ab Building #4 Body Armor
ad Building #1: Back Entrance
ae P. Explosives
af Rations
b0 Building #5 Flashlight
b1 Building #2: 1F Ammo
b2 Building #2: 1F Antenna
b3 Building #2: 1F Rations
b4 Building #2: 1F Cell
b5 Building #2: 2F Ammo
b6 Building #5 Dr. Pettrovich's Cell
b7 Building #2: 2F Antidote
b8 Building #2: 2F Compass
b9 Building #2: 2F Rocket Launcher
ba Building #2: Roof Cell
bb Building #2: Roof Card 5
bc Building #2: 1F Card 6
bd Building #2: 2F Dr. Pettrovich's Cell
be Building #5: Trap Room, P. Explosives
bf Building #5: Cell
c0 Building #2: 1F Ammo
c1 Building #2: 1F Coward Duck
c2 Building #3: Cell
c3 Building #1: 2F Cell
c4 Building #5 Ammo
c5 Building #5 Rations
c6 Building #2 2F: Cell
c7 Building #1: 3F Capture
c8 Building #3: O2 Tank
c9 Building #3: Trap Room
ca Building #2: 2F Cell
cb Building #5: Cell
cd Building #2: 2F
ce Building #2: 1F
d0-d2 Desert
d3-d4 Building #2-3: 1F Aqueduct
d5 Jungle Area 1
d6 Jungle Area 1
d7 Building #1: Front Entrance
d8 Trap
d9 Building #3: Entrance
da Building #3: Entrance
db Building #3: Entrance
dc-dd Building #1-2 Underground Tunnel
de Building #4: Entrance
df Jungle Maze 1
e0 Building #5: Entrance
e1 Jungle Maze 2
e2 Building #1: 1F
ee-ef Building #3: Emergency Elevator 1
f0 Building #1: West Elevator
f1-f2 Building #1: East Elevator
f3-f4 Building #2: South Elevator
f5-f6 Building #2: North Elevator
f7-fa Building #3: Main Elevator
fb-fc Building #3: Emergency Elevator 2
fd-fe Building #3: Emergency Elevator 3`

/**
 * Built once when the module loads, giving one entry per room, so a lookup needs no range search.
 * The `trim` matters because the text begins with a line break: without it the first line would be
 * empty, the pattern would not match, and loading would throw. Numbers that no line covers, such
 * as 9b, a3 or e3 to ed, get no entry.
 */
const names = new Map(
  ROOMS.trim()
    .split('\n')
    .flatMap((line) => {
      // A line is a first number, an optional hyphen and last number, one space and the name.
      // Without a second number `last` takes the value of `first`, so a single room is a range of
      // one. The hyphen counts only directly after the first number, which leaves names such as
      // "Machine-Gun Kid" whole.
      const [, first = '', last = first, name = ''] = /^(\w+)(?:-(\w+))? (.*)$/.exec(line)!
      const from = Number.parseInt(first, 16)
      // Both ends belong to the range, hence the added one: 3c-3f is 60 to 63, which makes four
      // rooms.
      const count = Number.parseInt(last, 16) - from + 1
      return Array.from({ length: count }, (_, at) => [from + at, name] as const)
    }),
)

/**
 * Null becomes -1, which is never a key because the parsed numbers start at 0. It therefore ends
 * at the same general name as a number without an entry, and callers get text in either case.
 */
export const metalGearRoomName = (room: number | null): string => names.get(room ?? -1) ?? 'Outer Heaven'

export interface RouteStage {
  name: string
  /** The share of the way through the game at which it begins. */
  from: number
  floor: string
}

/**
 * The order is fixed by `stageOf`, which returns an index into this list: 0 for the jungle, 1 to 3
 * for the buildings and 4 for the end. A stage put in between would shift those results.
 */
export const METAL_GEAR_ROUTE: readonly RouteStage[] = [
  { name: 'Jungle', from: 0, floor: 'Insertion point' },
  { name: 'Building 1', from: 14, floor: '1F' },
  { name: 'Building 2', from: 36, floor: 'B1' },
  { name: 'Building 3', from: 64, floor: '2F' },
  { name: 'Metal Gear', from: 94, floor: 'Command room' },
]

/**
 * The two rooms of the last stage are tested first, since their names also say "Building #3" and
 * would otherwise give 3.
 */
function stageOf(roomName: string): number {
  if (/supercomputer|enemy commander/i.test(roomName)) return 4
  // Names without a building, such as "Desert" or "Trap", fall back to 0. In "Building #2-3:
  // Aqueduct" the first digit decides, so it counts as building 2.
  const [, building = '0'] = /building #(\d)/i.exec(roomName) ?? []
  // Buildings 4 and 5 have no stage of their own and are held at 3, as index 4 is kept for the
  // final rooms.
  return Math.min(3, Number(building))
}

/** The name of a room without the building in front of it. */
const floorOf = (roomName: string, usual: string) =>
  roomName
    .replace(/^building #\d-\d:\s*/i, '')
    .replace(/^building #\d:\s*/i, '')
    .replace(/^building #\d\s+/i, '')
    .trim() || usual

export interface MetalGearPlace {
  name: string
  floor: string
  /** How far through the game the player is, from 0 to 100. */
  progress: number
}

/**
 * Room 0x4f, for example, is "Building #2: 2F", which gives stage 2 and so "Building 2", floor
 * "2F" and progress 36. Progress moves in steps: it is the beginning of the stage, the same for
 * all rooms in it.
 */
export function metalGearLocate(room: number | null, finalSequence = 0): MetalGearPlace {
  // Either of the two lowest bits is enough, and this comes before the room, so during the escape
  // the room number no longer matters.
  if (finalSequence & 3) return { name: 'Metal Gear', floor: 'Escape', progress: 100 }
  const roomName = metalGearRoomName(room)
  const { name, floor, from } = METAL_GEAR_ROUTE[stageOf(roomName)]!
  return { name, floor: floorOf(roomName, floor), progress: from }
}
