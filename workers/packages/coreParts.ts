/** A core of the in-app emulator, which is a module with a script beside it. */
export const isWebCore = (os?: string) => os?.toUpperCase() === 'WEB'

/** The script of a web core's module, and the module of its script. */
export const webCoreOtherPart = (path: string) =>
  /\.wasm$/i.test(path) ? path.replace(/\.wasm$/i, '.js') : path.replace(/\.js$/i, '.wasm')
