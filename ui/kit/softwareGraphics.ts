/**
 * Tells the style sheet that the processor draws the pages, by an attribute on the root element: effects that a graphics
 * card gives away are left out there. WebGL refuses such a machine at once when it is asked not to be slow.
 */
export function softwareGraphicsMark() {
  const context = document.createElement('canvas').getContext('webgl', { failIfMajorPerformanceCaveat: true })
  document.documentElement.toggleAttribute('data-software-graphics', context === null)
  context?.getExtension('WEBGL_lose_context')?.loseContext()
}
