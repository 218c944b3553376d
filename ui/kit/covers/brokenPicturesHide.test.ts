/*
 * Lets two pictures fail, one without a text and one with, and checks that only the first is
 * hidden, and only until its next load.
 */
import { expect, test } from 'vitest'
import { brokenPicturesHide } from './brokenPicturesHide'

test('a picture that cannot be loaded is hidden until it shows another one', () => {
  brokenPicturesHide()
  document.body.innerHTML = '<img alt=""><img alt="Screenshot 1">'
  const [picture, named] = document.images
  for (const image of document.images) image.dispatchEvent(new Event('error'))
  expect([picture!.style.visibility, named!.style.visibility]).toEqual(['hidden', ''])
  picture!.dispatchEvent(new Event('load'))
  expect(picture!.style.visibility).toBe('')
})
