// npm run bench: how fast the program is, as ratios measured side by side in one run. Names after `--` choose parts of
// it, as in `npm run bench -- program`.
import { cleanUpPrepare } from './bench/cleanUp.mjs'
import { browserInstall, packagesInstall, systemPackagesInstall } from './prepare.mjs'

browserInstall()
packagesInstall()
systemPackagesInstall({ Xvfb: 'xvfb' })
const { buildProgram } = await import('./build.mjs')
await buildProgram()

const benches = {
  program: async () => (await import('./bench/programBench.mjs')).programBench(),
  scan: async () => (await import('./bench/scanBench.mjs')).scanBench(),
  match: async () => (await import('./bench/matchBench.mjs')).matchBench(),
  grid: async () => (await import('./bench/gridBench.mjs')).gridBench(),
  tv: async () => (await import('./bench/tvBench.mjs')).tvBench(),
  game: async () => (await import('./bench/gameBench.mjs')).gameBench(),
  play: async () => (await import('./bench/playBench.mjs')).playBench(),
  install: async () => (await import('./bench/installBench.mjs')).installBench(),
  library: async () => (await import('./bench/libraryBench.mjs')).libraryBench(),
  window: async () => (await import('./bench/inWindowBench.mjs')).inWindowBench(),
  challenge: async () => (await import('./bench/challengeBench.mjs')).challengeBench(),
  bytes: async () => (await import('./bench/bytesBench.mjs')).bytesBench(),
  radio: async () => (await import('./bench/radioBench.mjs')).radioBench(),
  states: async () => (await import('./bench/statesBench.mjs')).statesBench(),
  sharing: async () => (await import('./bench/sharingBench.mjs')).sharingBench(),
}
cleanUpPrepare()
const wanted = process.argv.slice(2)
for (const [name, run] of Object.entries(benches)) if (!wanted.length || wanted.includes(name)) await run()
process.exit(0)
