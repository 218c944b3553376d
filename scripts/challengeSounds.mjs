// node scripts/challengeSounds.mjs: writes the song of the victory show and the short sounds of the challenges.
import { join } from 'node:path'
import { root } from './prepare.mjs'
import { challengeCuesCreate } from './sounds/challengeCues.mjs'
import { mp3Write } from './sounds/soundFiles.mjs'
import { RATE } from './sounds/synth.mjs'
import { victorySongCreate } from './sounds/victorySong.mjs'

for (const [name, track] of [...challengeCuesCreate(), ['victory-song', victorySongCreate()]])
  mp3Write(join(root, `ui/public/sounds/challenges/${name}.mp3`), track, RATE)
