// Stores core options that the player has changed in the core's own menu (F1) for the next launch.
import { IniTemplateType, OsType } from '../../../common/enumerations'
import type { LaunchSession, LaunchSessionWeb } from '../../../common/records'
import { serviceAnswerOrThrow } from '../../../common/serviceAnswer'
import type { Corvane } from '../runtime/Corvane'
import { RuntimeFileSystem } from '../runtime/RuntimeFileSystem'

type CoreOptions = Record<string, string>

const { configDirectory, coreConfigPath } = RuntimeFileSystem

/** Parses lines such as `palette = "default"`. */
export function coreOptionsParse(text: string): CoreOptions {
  const options: CoreOptions = {}
  for (const line of text.split(/\r?\n/)) {
    const [, key, value = ''] = /^\s*([^\s=#;[][^=]*?)\s*=\s*(.*?)\s*$/.exec(line) ?? []
    if (key) options[key] = value.replace(/^"(.*)"$/, '$1')
  }
  return options
}

const areSame = (a: CoreOptions, b: CoreOptions) =>
  Object.keys(a).length === Object.keys(b).length && Object.entries(a).every(([key, value]) => b[key] === value)

function textRead(corvane: Corvane, path: string): string {
  const { fs } = corvane.getEmulator()
  return fs.stat(path) ? fs.readText(path) : ''
}

/** The core options right after the core's start. */
export const coreOptionsGet = (corvane: Corvane): CoreOptions => coreOptionsParse(textRead(corvane, coreConfigPath))

/** RetroArch stores the options of a single game in a file with the game's name. */
function gameOptionsPath({ coreOptionsDirectoryName, coreKey, ...web }: LaunchSessionWeb): string {
  const file = web.multiDisc?.m3uFileName ?? web.romLaunchFileName ?? web.romPath
  const name = file
    .split('/')
    .at(-1)!
    .replace(/(.)\.[^.]*$/, '$1')
  return `${configDirectory}/${(coreOptionsDirectoryName || coreKey).trim()}/${name}.opt`
}

export async function coreOptionsStore(corvane: Corvane, session: LaunchSession, atStart: CoreOptions) {
  const { userEmulatorId, userEmulatorCoreId, web } = session
  if (!userEmulatorId || !userEmulatorCoreId) return
  const texts = [textRead(corvane, gameOptionsPath(web)), textRead(corvane, coreConfigPath)]
  const changed = texts.find((text) => text.trim() && !areSame(coreOptionsParse(text), atStart))
  if (!changed) return
  serviceAnswerOrThrow(
    await ipc.apiVantor.userEmulatorFileOverrideUpsert({
      userEmulatorId,
      userEmulatorCoreId,
      computerName: await ipc.apiBase.computerNameGet(),
      systemCode: null,
      os: OsType.WEB,
      type: IniTemplateType.INI_DEFAULT_CORE,
      fileKey: 'retroarch-core-options.cfg',
      content: `${changed.trimEnd()}\n`,
      contentJson: coreOptionsParse(changed),
    }),
  )
}
