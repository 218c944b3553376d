/**
 * Properties of an element that scrolls and holds no control, so that a screen reader reaches all of it with the keys. It
 * shows no mark: the TV mode has a selection of its own.
 */
export const scrollArea = { tabIndex: 0, style: { outline: 'none' } } as const
