// What lies over a screen: dialogs, menus, dropdowns, popovers. The newest is on top. `useTopLayer` puts them here.

/**
 * "menu" closes at a press anywhere else, and when the Tab key leads out of it. "dialog" handles a press on its backdrop itself. Both keep arrow keys and
 * gamepad inside. "panel" closes like a menu, but leaves keys and gamepad to the screen below.
 */
export type TopLayerKind = 'menu' | 'dialog' | 'panel'

export interface TopLayer {
  kind: TopLayerKind
  /** Its own elements, and the control that opened it. */
  elementsGet(): HTMLElement[]
  close(): void
}

const layers: TopLayer[] = []

/** Returns what takes the layer away again. */
export function topLayerAdd(layer: TopLayer): () => void {
  if (layers.length === 0) {
    document.addEventListener('mousedown', onMouseDown)
    document.addEventListener('keydown', onKeyDown, { capture: true })
  }
  layers.push(layer)
  return () => {
    layers.splice(layers.indexOf(layer), 1)
    if (layers.length > 0) return
    document.removeEventListener('mousedown', onMouseDown)
    document.removeEventListener('keydown', onKeyDown, { capture: true })
  }
}

export const hasTopLayer = (): boolean => layers.length > 0

export const isDialogOpen = (): boolean => layers.some(({ kind }) => kind === 'dialog')

/** For a change of the screen: menus belong to the one that is left. */
export function menusClose(): void {
  for (const layer of layers.toReversed()) if (layer.kind === 'menu') layer.close()
}

/** Whether nothing lies over the layer that this element belongs to. */
export const isInTopLayer = (element: HTMLElement | null): boolean =>
  element !== null && layers.at(-1)?.elementsGet().includes(element) === true

/** Where arrow keys and gamepad may go; null while nothing keeps them. */
export function focusAreaGet(): HTMLElement[] | null {
  return layers.findLast(({ kind }) => kind !== 'panel')?.elementsGet() ?? null
}

function onMouseDown({ target }: MouseEvent) {
  for (const layer of layers.toReversed()) {
    const isInside = layer.elementsGet().some((element) => element.contains(target as Node))
    if (isInside || layer.kind === 'dialog') return
    layer.close()
  }
}

function onKeyDown({ key }: KeyboardEvent) {
  const layer = layers.at(-1)
  const isInside = () => layer?.elementsGet().some((element) => element.contains(document.activeElement)) ?? false
  if (key !== 'Tab' || layer?.kind !== 'menu' || !isInside()) return
  // The browser moves the focus after the event.
  setTimeout(() => {
    if (!layers.includes(layer) || isInside()) return
    // Menus stand at the end of the document, and what follows there is far from the control that opened them. A layer
    // that closes without the focus gives it back to that control.
    if (document.activeElement instanceof HTMLElement) document.activeElement.blur()
    layer.close()
  })
}
