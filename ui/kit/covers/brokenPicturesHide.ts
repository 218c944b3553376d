/**
 * The browser marks the place of a picture that cannot be loaded with one of its own, a torn page. That place stays empty
 * instead, unless the picture has a text that says what it shows. For the whole page, called once.
 */
export function brokenPicturesHide(): void {
  const onError = ({ target: picture }: Event) => {
    if (!(picture instanceof HTMLImageElement) || picture.alt) return
    picture.style.visibility = 'hidden'
    // The same element can get another picture.
    picture.addEventListener('load', () => picture.style.removeProperty('visibility'), { once: true })
  }
  // These events do not bubble.
  document.addEventListener('error', onError, { capture: true })
}
