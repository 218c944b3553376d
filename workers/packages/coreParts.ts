/** A core of the in-app emulator consists of a WebAssembly module and a script. */
export const isWebCore = (os?: string) => os?.toUpperCase() === 'WEB'

/** The path of a web core's script for its module, and the other way round. */
export const webCoreOtherPart = (path: string) =>
  /\.wasm$/i.test(path) ? path.replace(/\.wasm$/i, '.js') : path.replace(/\.js$/i, '.wasm')
