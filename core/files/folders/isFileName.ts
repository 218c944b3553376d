/** Whether the text is the name of a file without any folder. */
export const isFileName = (name: string): boolean =>
  name !== '..' && !/[/\0]/.test(name) && !(process.platform === 'win32' && /[\\:]/.test(name))
