import type { MessageBox } from '../Desktop'
import { SmallWindow, type SmallWindowPlace } from './SmallWindow'

const WIDTH = 460
const HEIGHT = 200

const SIGNS: Record<MessageBox['kind'], { sign: string; colour: string }> = {
  info: { sign: 'i', colour: '#58a6ff' },
  warning: { sign: '!', colour: '#e3b341' },
  error: { sign: '×', colour: '#f85149' },
}

// The texts are put in by script, as texts: whatever they hold is shown and never read as markup.
const PAGE = `<!doctype html><meta charset="utf-8"><style>
  html { background: #0d1117; color: #e6edf3; font: 14px/1.5 Inter, "Segoe UI", system-ui, sans-serif }
  html { overflow: hidden }
  body { margin: 0; padding: 24px; width: ${WIDTH - 48}px; display: grid; grid-template-columns: auto 1fr; gap: 4px 16px }
  #sign { width: 32px; height: 32px; border: 2px solid; border-radius: 50%; box-sizing: border-box; grid-row: 1 / 3;
    text-align: center; font: 600 18px/28px system-ui, sans-serif }
  #message { margin: 4px 0 0; font-weight: 600; font-size: 15px; overflow-wrap: anywhere }
  #detail { margin: 0; color: #9aa4b0; white-space: pre-wrap; overflow-wrap: anywhere; max-height: 320px; overflow: auto }
  #buttons { grid-column: 1 / 3; margin-top: 20px; display: flex; justify-content: flex-end; gap: 8px }
  button { font: inherit; color: inherit; background: #21262d; border: 1px solid #363d47; border-radius: 6px;
    padding: 6px 18px; min-width: 88px }
  button:hover { background: #30363d }
  button:first-child { background: #1f6feb; border-color: #388bfd; color: #fff; order: 1 }
  button:first-child:hover { background: #388bfd }
  button:focus-visible { outline: 2px solid #79c0ff; outline-offset: 2px }
</style><div id="sign"></div><p id="message"></p><p id="detail"></p><div id="buttons"></div>`

function answerAwait(box: MessageBox & { sign: string; colour: string }) {
  return `(({ sign, colour, message, detail, buttons }) => {
    const element = (id) => document.getElementById(id)
    element('sign').textContent = sign
    element('sign').style.color = colour
    element('message').textContent = message
    element('detail').textContent = detail ?? ''
    globalThis.answer = new Promise((resolve) => {
      for (const [index, label] of buttons.entries()) {
        const button = document.createElement('button')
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

/** Answers the number of the chosen button, or null when the player closed the box. */
export async function messageBoxShow(place: SmallWindowPlace, box: MessageBox): Promise<number | null> {
  const window = await SmallWindow.openHidden(place, { width: WIDTH, height: HEIGHT, title: box.title, html: PAGE })
  const height = await window.evaluate(answerAwait({ ...box, ...SIGNS[box.kind] }))
  if (typeof height === 'number') window.heightSet(height)
  window.show()
  const answer = await window.evaluate('answer')
  window.destroy()
  return typeof answer === 'number' ? answer : null
}
