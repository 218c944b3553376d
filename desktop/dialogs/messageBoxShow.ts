import type { MessageBox } from '../Desktop'
import { SmallWindow, type SmallWindowHost } from './SmallWindow'
import { SMALL_WINDOW_GAMEPAD } from './smallWindowGamepad'

const WIDTH = 460
const HEIGHT = 200

const SIGNS: Record<MessageBox['kind'], { sign: string; colour: string }> = {
  info: { sign: 'i', colour: '#0ea5e9' },
  warning: { sign: '!', colour: '#f59e0b' },
  error: { sign: '×', colour: '#f43f5e' },
}

// The texts are set with `textContent`, so they are never read as markup.
const PAGE = `<style>
  body { display: grid; grid-template-columns: auto 1fr; gap: 4px 16px; width: ${WIDTH}px; padding: 24px }
  #sign { grid-row: 1 / 3; width: 32px; height: 32px; border: 2px solid; border-radius: 50%; font-size: 17px;
    font-weight: 600; line-height: 28px; text-align: center }
  #message { margin-top: 4px; overflow-wrap: anywhere }
  #detail { max-height: 320px; overflow: auto; overflow-wrap: anywhere; white-space: pre-wrap; user-select: text }
  #buttons { grid-column: 1 / 3; display: flex; justify-content: flex-end; gap: 8px; margin-top: 20px }
  .main { order: 1 }
</style><div id="sign" aria-hidden="true"></div><h1 id="message"></h1><p id="detail"></p><div id="buttons"></div>${SMALL_WINDOW_GAMEPAD}`

function boxScript(box: MessageBox & { sign: string; colour: string }) {
  return `(({ sign, colour, message, detail, buttons }) => {
    const element = (id) => document.getElementById(id)
    element('sign').textContent = sign
    element('sign').style.color = colour
    element('message').textContent = message
    element('detail').textContent = detail ?? ''
    globalThis.answer = new Promise((resolve) => {
      for (const [index, label] of buttons.entries()) {
        const button = document.createElement('button')
        button.className = index === 0 ? 'button main' : 'button'
        button.textContent = label
        button.onclick = () => resolve(index)
        element('buttons').append(button)
      }
      addEventListener('keydown', ({ key }) => { if (key === 'Escape') resolve(null) })
      addEventListener('contextmenu', (event) => event.preventDefault())
    })
    element('buttons').firstChild?.focus()
    return Math.ceil(document.body.getBoundingClientRect().height)
  })(${JSON.stringify(box)})`
}

/** Returns the number of the pressed button, or null when the player closed the box. */
export async function messageBoxShow(host: SmallWindowHost, box: MessageBox): Promise<number | null> {
  const window = await SmallWindow.openHidden(host, { width: WIDTH, height: HEIGHT, title: box.title, html: PAGE })
  const height = await window.evaluate(boxScript({ ...box, ...SIGNS[box.kind] }))
  if (typeof height === 'number') window.heightSet(height)
  window.show()
  const answer = await window.evaluate('answer')
  window.destroy()
  return typeof answer === 'number' ? answer : null
}
