// Builds the program into build/: the UI's pages, the core, its worker jobs and the local service.
// Nothing is built again while no source and no `VITE_` setting has changed.
import { spawnSync } from 'node:child_process'
import { copyFileSync, existsSync, readdirSync, readFileSync, rmSync, statSync, writeFileSync } from 'node:fs'
import { join, relative } from 'node:path'
import { pathToFileURL } from 'node:url'
import { root } from './prepare.mjs'

const stampPath = join(root, 'build/stamp.json')
const sourceFolders = ['common', 'core', 'desktop', 'workers', 'service', 'ui', 'resources']
const sourceFiles = ['package.json', 'package-lock.json', 'vite.config.ts', 'scripts/build.mjs']

function* filesIn(path) {
  if (!existsSync(path)) return
  if (!statSync(path).isDirectory()) {
    yield path
    return
  }
  for (const name of readdirSync(path).sort()) yield* filesIn(join(path, name))
}

function sourcesStamp() {
  // The settings that the build writes into the UI's pages.
  const settings = Object.entries(process.env).filter(([name]) => name.startsWith('VITE_'))
  const rows = settings.map((setting) => setting.join('=')).sort()
  for (const source of [...sourceFolders, ...sourceFiles])
    for (const path of filesIn(join(root, source))) {
      if (/\.test\.tsx?$/.test(path)) continue
      const { size, mtimeMs } = statSync(path)
      rows.push(`${relative(root, path)} ${size} ${mtimeMs}`)
    }
  return rows.join('\n')
}

function workerEntries() {
  const folder = join(root, 'workers')
  if (!existsSync(folder)) return {}
  return Object.fromEntries(
    readdirSync(folder)
      .filter((name) => name.endsWith('.ts') && !name.endsWith('.test.ts') && !name.endsWith('.d.ts'))
      .map((name) => [`workers/${name.slice(0, -3)}`, join(folder, name)]),
  )
}

const isBuilt = (stamp) => existsSync(stampPath) && readFileSync(stampPath, 'utf8') === stamp

/** Builds in a child process, whose memory is free again while `npm start` goes on running with the program. */
export function buildInChildProcess() {
  if (isBuilt(sourcesStamp())) return
  const { status } = spawnSync(process.execPath, [join(root, 'scripts/build.mjs')], { stdio: 'inherit' })
  if (status !== 0) process.exit(status ?? 1)
}

export async function buildProgram() {
  const stamp = sourcesStamp()
  if (isBuilt(stamp)) return false
  console.log('Building Vantor …')
  const { build } = await import('vite')
  const programFolder = join(root, 'build/program')
  rmSync(programFolder, { recursive: true, force: true })
  // Built apart, the core does not share code with the workers. It would otherwise be split into thirty small files, and
  // loading them takes longer than anything else that the core does at its start.
  const nodeOf = (chunkFolder, input) => ({
    configFile: false,
    root,
    logLevel: 'warn',
    build: {
      ssr: true,
      target: 'node20',
      outDir: programFolder,
      emptyOutDir: false,
      sourcemap: true,
      rollupOptions: {
        input,
        output: { entryFileNames: '[name].js', chunkFileNames: `${chunkFolder}/[name]-[hash].js` },
      },
    },
  })
  // The script that publishes `ipc` into the window's page before the UI's own scripts run.
  const bridge = {
    configFile: false,
    root,
    logLevel: 'warn',
    build: {
      target: 'chrome120',
      outDir: join(root, 'build/bridge'),
      lib: {
        entry: join(root, 'ui/bridge/bridge.ts'),
        name: 'vantorBridge',
        formats: ['iife'],
        fileName: () => 'bridge.js',
      },
    },
  }
  // The scripts that the local service puts into the packages of its cores for the in-app emulator.
  const webCores = ['nes', 'gameBoy', 'testCard'].map((name) => ({
    configFile: false,
    root,
    logLevel: 'warn',
    build: {
      target: 'chrome120',
      outDir: join(root, 'build/webCores', name),
      lib: {
        entry: join(root, `service/webCores/${name}Core.ts`),
        name: 'vantorCore',
        formats: ['iife'],
        fileName: () => 'core.js',
      },
    },
  }))
  await Promise.all([
    build(nodeOf('core', { core: join(root, 'core/main.ts') })),
    build(nodeOf('core', { updateHandOver: join(root, 'core/updates/updateHandOverMain.ts') })),
    build(nodeOf('shared', { service: join(root, 'service/main.ts'), ...workerEntries() })),
    build(bridge),
    ...webCores.map(build),
    build({ configFile: join(root, 'vite.config.ts'), logLevel: 'warn' }),
  ])
  const mgba = join(root, 'node_modules/@thenick775/mgba-wasm/dist/mgba.wasm')
  copyFileSync(mgba, join(root, 'build/webCores/gameBoy/core.wasm'))
  writeFileSync(stampPath, stamp)
  return true
}

if (process.argv[1] && import.meta.url === pathToFileURL(process.argv[1]).href) await buildProgram()
