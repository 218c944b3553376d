// The page of the program's own file dialog. Folder and file names are set with `textContent`, so they are never read
// as markup. `folderShow` shows a folder and returns what the player does next.
import { SMALL_WINDOW_GAMEPAD } from '../smallWindowGamepad'

/**
 * Colours such as `--elevated` and the class `button` are defined in SMALL_WINDOW_STYLE.
 * `min-height: 0` on `main` lets the list scroll instead of growing past the window. Rows out of
 * sight are not rendered; they count as 34px high, which is the 20px line plus 7px of padding
 * above and below, so a change of the padding needs a change there too. The text for an empty
 * folder appears only while `#entries` has no child at all, not even white space.
 * `aria-current=true` is matched by value, because places that are not current carry "false".
 */
const STYLE = `
  html, body { height: 100% }
  body { display: grid; grid-template-columns: 176px 1fr }
  svg { width: 18px; height: 18px; flex: none; fill: none; stroke: currentColor; stroke-width: 1.8;
    stroke-linejoin: round; stroke-linecap: round }
  .row { display: flex; align-items: center; gap: 10px; width: 100%; padding: 7px 10px; border: 0; border-radius: 6px;
    background: none; font-size: 13px; text-align: left }
  .row span { overflow: hidden; text-overflow: ellipsis; white-space: nowrap }
  .row:hover { background: var(--elevated); color: var(--bright) }
  .row:focus-visible { outline-offset: -2px }
  .row[aria-current=true] { background: #f59e0b29; color: var(--bright) }
  nav { padding: 14px 10px; border-right: 1px solid var(--elevated); overflow: auto }
  main { display: flex; flex-direction: column; min-width: 0; min-height: 0 }
  form { display: flex; gap: 8px; padding: 14px 16px 10px }
  #up { display: flex; align-items: center; min-width: 0; padding: 0 10px }
  #up:disabled { opacity: .4; pointer-events: none }
  #path { flex: 1; min-width: 0; height: 38px; padding: 0 12px; border: 1px solid var(--elevated); border-radius: 8px;
    background: var(--base); color: var(--bright); font: 500 13px "JetBrains Mono", ui-monospace, monospace }
  #path:focus { outline: none; border-color: var(--accent); box-shadow: 0 0 0 3px #f59e0b2e }
  #trouble { margin: 0 16px 10px; padding: 8px 12px; border-radius: 8px; background: #ef44441a; color: #f87171;
    font-size: 13px; overflow-wrap: anywhere }
  #entries { flex: 1; overflow: auto; padding: 0 16px }
  #entries .row { content-visibility: auto; contain-intrinsic-height: 34px }
  #entries span { color: var(--bright) }
  #entries .folder svg { color: var(--accent) }
  #entries:empty::after { content: attr(data-empty); display: grid; height: 100%; place-items: center }
  footer { display: flex; justify-content: flex-end; gap: 8px; padding: 12px 16px; border-top: 1px solid var(--elevated) }`

/**
 * pathPickerShow calls `pickerStart` once and then `folderShow` for each view. Every `folderShow`
 * returns a new promise and stores its resolver in `wish`; the first wish settles it, and further
 * ones do nothing until the next view. A null wish cancels. A view with only `trouble` keeps the
 * list, the folder and the typed path. `fileChosen` is null after a change of folder or typing, so
 * `choose` then takes the text field. Rows carry their path in `title`, by which `from` finds the
 * folder just left. Letters typed within 800 ms add up: "g", then "a" looks for "ga".
 */
const SCRIPT = `
  const element = (id) => document.getElementById(id)
  const PICTURES = {
    folder: 'M3 6.5a1.5 1.5 0 0 1 1.5-1.5H9l2 2.5h8.5a1.5 1.5 0 0 1 1.5 1.5V18a1.5 1.5 0 0 1-1.5 1.5h-15A1.5 1.5 0 0 1 3 18z',
    file: 'M6 3h8l4 4v14H6zM14 3v4h4',
    home: 'M4 11l8-7 8 7M6.5 9.5V20h11V9.5',
    drive: 'M4 5h16v14H4zM4 14h16M7.5 16.7h.01',
  }
  let wish = () => {}
  let folder, fileChosen

  function rowCreate({ name, path, kind }, onClick) {
    const row = document.createElement('button')
    row.type = 'button'
    row.className = 'row ' + kind
    row.title = path
    row.innerHTML = '<svg viewBox="0 0 24 24" aria-hidden="true"><path d="' + PICTURES[kind] + '"/></svg><span></span>'
    row.lastChild.textContent = name
    // The second click of a double click would otherwise hit an entry of the folder that the first one opened.
    row.onclick = ({ detail }) => { if (detail < 2) onClick(row) }
    return row
  }

  function fileMark(row, path) {
    for (const marked of element('entries').querySelectorAll('[aria-current]')) marked.removeAttribute('aria-current')
    row?.setAttribute('aria-current', 'true')
    fileChosen = path
  }

  // Only one row is in the tab order: the one that had the focus last.
  element('entries').addEventListener('focusin', ({ target }) => {
    for (const row of element('entries').children) row.tabIndex = row === target ? 0 : -1
  })

  const choose = () => wish({ path: fileChosen ?? element('path').value, isChosen: true })

  function entryCreate(entry) {
    if (entry.kind === 'folder') return rowCreate(entry, () => wish({ path: entry.path }))
    const row = rowCreate(entry, () => fileMark(row, entry.path))
    row.ondblclick = choose
    row.onfocus = () => fileMark(row, entry.path)
    row.onkeydown = ({ key }) => { if (key === 'Enter') choose() }
    return row
  }

  function pickerStart({ isFile, places }) {
    element('choose').textContent = isFile ? 'Open' : 'Select Folder'
    element('entries').dataset.empty = isFile ? 'No files here' : 'No folders in here'
    element('places').append(...places.map((place) => rowCreate(place, () => wish({ path: place.path }))))
  }

  function folderShow(view) {
    element('trouble').hidden = !view.trouble
    element('trouble').textContent = view.trouble ?? ''
    if (view.entries) {
      folder = view
      element('path').value = view.path
      element('up').disabled = !view.above
      element('entries').replaceChildren(...view.entries.map(entryCreate))
      for (const place of element('places').children) place.setAttribute('aria-current', place.title === view.path)
      fileMark(null, null)
      const from = [...element('entries').children].find((row) => row.title === view.from)
      const first = from ?? element('entries').firstChild ?? element('choose')
      first.focus()
    }
    return new Promise((resolve) => { wish = resolve })
  }

  const up = () => { if (folder.above) wish({ path: folder.above, from: folder.path }) }
  const cancel = () => wish(null)
  element('up').onclick = up
  element('cancel').onclick = cancel
  element('choose').onclick = choose
  element('path').oninput = () => fileMark(null, null)
  element('way').onsubmit = (event) => {
    event.preventDefault()
    wish({ path: element('path').value })
  }

  let typed = ''
  let typedAt = 0
  function rowFind(key) {
    typed = Date.now() - typedAt < 800 ? typed + key : key
    typedAt = Date.now()
    const start = typed.toLowerCase()
    return [...element('entries').children].find((row) => row.textContent.toLowerCase().startsWith(start))
  }

  addEventListener('contextmenu', (event) => event.preventDefault())
  addEventListener('keydown', (event) => {
    const { key, altKey, ctrlKey, metaKey, target } = event
    if (key === 'Escape') return cancel()
    if (altKey && key === 'ArrowUp') return up()
    if (target === element('path') || altKey || ctrlKey || metaKey) return
    if (key === 'Backspace') return up()
    const step = { ArrowDown: 'nextElementSibling', ArrowUp: 'previousElementSibling' }[key]
    const row = step ? target.closest('.row')?.[step] : key.length === 1 && key !== ' ' && rowFind(key)
    if (!row) return
    event.preventDefault()
    row.focus()
  })`

/**
 * The script stands after the markup because it looks up its elements as soon as it runs.
 * `#choose` has no text until `pickerStart` names it. The form has no submit button, yet Enter
 * submits it because it holds a single text field; a second one would stop that. Such a wish lacks
 * `isChosen`, so Enter on a typed folder opens it even where folders are chosen, while a typed
 * file is returned at once if a file is wanted. The buttons of the footer lie outside the form and
 * act through their own click handlers.
 */
export const PICKER_PAGE = `<style>${STYLE}</style>
  <nav id="places" aria-label="Places"></nav>
  <main>
    <form id="way">
      <button type="button" class="button" id="up" aria-label="Up one folder" title="Up one folder">
        <svg viewBox="0 0 24 24" aria-hidden="true"><path d="M12 19V5M6 11l6-6 6 6"/></svg>
      </button>
      <input id="path" aria-label="Path" spellcheck="false" autocomplete="off">
    </form>
    <p id="trouble" role="alert" hidden></p>
    <div id="entries"></div>
    <footer>
      <button type="button" class="button" id="cancel">Cancel</button>
      <button type="button" class="button main" id="choose"></button>
    </footer>
  </main>
  <script>${SCRIPT}</script>${SMALL_WINDOW_GAMEPAD}`
