// A core of the local service is loaded by the runtime as the program does it, in a real page.
import { fileURLToPath } from 'node:url'
import { type Browser, chromium, type Page } from 'playwright-core'
import { build } from 'vite'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { browserFind } from '../desktop/browser/browserFind'
import { webCoreFilesMake } from '../service/archives/packages'
import { nesGame } from '../service/gameFiles/nesGame'
import { folderTemporary } from './support/temporaryFiles'

// What the page's own scripts see.
interface RunningGame {
  getEmscriptenModule(): { HEAPU8: Uint8Array; _cmd_get_memory_ptr(kind: number): number }
  saveState(): Promise<{ state: Blob; thumbnail?: Blob }>
  loadState(state: Blob): Promise<boolean>
  saveSRAM(): Promise<Blob>
  exit(): void
}
declare const runtime: { Corvane: { launch(options: object): Promise<RunningGame> } }
declare const document: { querySelector(text: string): never; dispatchEvent(event: unknown): void }
declare const KeyboardEvent: new (type: string, options: object) => unknown

let browser: Browser
let page: Page
beforeAll(async () => {
  const entry = fileURLToPath(new URL('../ui/webEmulator/runtime/Corvane.ts', import.meta.url))
  const output = await build({
    configFile: false,
    logLevel: 'error',
    build: { outDir: folderTemporary(), write: false, lib: { entry, name: 'runtime', formats: ['iife'] } },
  })
  const [{ output: chunks }] = output as unknown as [{ output: { code: string }[] }]
  browser = await chromium.launch({
    executablePath: browserFind(),
    args: ['--autoplay-policy=no-user-gesture-required'],
  })
  page = await browser.newPage()
  await page.setContent('<div style="width: 640px; height: 480px"><canvas></canvas></div>')
  await page.addScriptTag({ content: chunks[0]!.code })
})
afterAll(() => browser?.close())

test.each([
  { core: 'fceumm_libretro.wasm', pathCore: 'FCEUmm', game: nesGame('Counter', 1), points: 0x10 },
  { core: 'snes9x_libretro.wasm', pathCore: 'Snes9x', game: Buffer.from('any game'), points: 0 },
])(
  '$core plays, saves a state and goes on from it, and keeps its battery memory',
  async ({ core, pathCore, game, points }) => {
    const files = webCoreFilesMake({ core, pathCore, title: pathCore })
    const input = {
      name: core,
      points,
      script: String(files[core.replace('.wasm', '.js')]),
      rom: game.toString('base64'),
    }
    const answer = await page.evaluate(async ({ name, points, script, rom }) => {
      const bytes = Uint8Array.from(atob(rom), (sign) => sign.charCodeAt(0))
      const start = (sram?: Blob) =>
        runtime.Corvane.launch({
          element: document.querySelector('canvas'),
          core: { name, js: new Blob([script]), wasm: new Blob(['\0asm\x01\0\0\0']) },
          rom: { fileName: 'Counter.rom', fileContent: bytes },
          sram,
        })
      const pause = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms))
      const pressA = async () => {
        for (const type of ['keydown', 'keyup']) {
          document.dispatchEvent(new KeyboardEvent(type, { code: 'KeyX' }))
          await pause(100)
        }
      }
      const game = await start()
      const pointsGet = () => {
        const { HEAPU8, _cmd_get_memory_ptr } = game.getEmscriptenModule()
        return HEAPU8[_cmd_get_memory_ptr(2) + points]
      }
      await pause(400)
      for (let press = 0; press < 3; press++) await pressA()
      const { state, thumbnail } = await game.saveState()
      await pressA()
      const seen = [pointsGet()]
      const isLoaded = [await game.loadState(state), await game.loadState(new Blob(['damaged']))]
      await pause(50)
      seen.push(pointsGet())
      const sram = await game.saveSRAM()
      game.exit()
      const again = await start(sram)
      await pause(400)
      const save = [...new Uint8Array(await (await again.saveSRAM()).arrayBuffer()).slice(0, 2)]
      again.exit()
      return { seen, isLoaded, hasPicture: Boolean(thumbnail?.size), save }
    }, input)
    // After the state was loaded, three points count again; the battery memory keeps the fourth only in the NES game, whose
    // states hold no battery of their own.
    expect(answer).toMatchObject({ seen: [4, 3], isLoaded: [true, false], hasPicture: true })
    expect(answer.save[0]).toBe(2)
  },
)
