const SOFTWARE_RENDERER = /swiftshader|llvmpipe|softpipe|basic render/i

/**
 * Sets `data-software-graphics` on the root element where the processor draws the pages, without a graphics card: the
 * style sheet then leaves costly effects out. WebGL is asked, which answers within 20 ms.
 */
export function softwareGraphicsMark() {
  const context = document.createElement('canvas').getContext('webgl', { failIfMajorPerformanceCaveat: true })
  const info = context?.getExtension('WEBGL_debug_renderer_info')
  const renderer = info ? String(context?.getParameter(info.UNMASKED_RENDERER_WEBGL)) : ''
  document.documentElement.toggleAttribute('data-software-graphics', !context || SOFTWARE_RENDERER.test(renderer))
  context?.getExtension('WEBGL_lose_context')?.loseContext()
}
