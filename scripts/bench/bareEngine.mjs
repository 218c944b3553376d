// The engine of the in-app emulator's NES core alone on an empty page, for `inWindowBench.mjs`.
import { Controller, NES } from 'jsnes'

const WIDTH = 256
const HEIGHT = 240

globalThis.engineStart = (rom) => {
  const canvas = document.body.appendChild(document.createElement('canvas'))
  Object.assign(canvas, { width: WIDTH, height: HEIGHT })
  const image = new ImageData(WIDTH, HEIGHT)
  // A view on the same memory as image, so each write here changes what putImageData draws,
  // without a copy.
  const pixels = new Uint32Array(image.data.buffer)
  const nes = new NES({
    onFrame(picture) {
      // The picture's numbers get a full alpha byte: 0x0000ff becomes 0xff0000ff, an opaque red,
      // since the lowest byte is red on a little-endian machine.
      for (let at = 0; at < picture.length; at++) pixels[at] = picture[at] | 0xff000000
      canvas.getContext('2d').putImageData(image, 0, 0)
    },
  })
  nes.loadROM(rom)
  document.addEventListener('keydown', () => nes.buttonDown(1, Controller.BUTTON_RIGHT))
  document.addEventListener('keyup', () => nes.buttonUp(1, Controller.BUTTON_RIGHT))
  const run = () => {
    // One step of the game per animation frame, so its speed follows the display.
    requestAnimationFrame(run)
    nes.frame()
  }
  run()
}
