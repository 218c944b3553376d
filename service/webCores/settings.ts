/** Lines such as `video_smooth = "false"`. */
export type Settings = Record<string, string | undefined>

export const settingsRead = (text: string): Settings =>
  Object.fromEntries(
    text.split('\n').flatMap((line) => {
      const [, key, value] = /^\s*([\w.-]+)\s*=\s*"?(.*?)"?\s*$/.exec(line) ?? []
      return key ? [[key, value]] : []
    }),
  )

export const settingsWrite = (settings: Settings): string =>
  Object.entries(settings)
    .map(([key, value]) => `${key} = "${value}"\n`)
    .join('')
