import { render } from '@testing-library/react'
import { afterEach, expect, test, vi } from 'vitest'
import { BezelFit, useBezelFit } from './BezelFit'

afterEach(() => vi.restoreAllMocks())

const View = () => JSON.stringify(useBezelFit())

test.each([
  { width: 319, tier: 'compact', scale: 1, style: '' },
  { width: 480, tier: 'regular', scale: 1, style: '' },
  { width: 600, tier: 'wide', scale: 1.25, style: 'width: 480px; height: 800px; transform: scale(1.25)' },
  { width: 900, tier: 'wide', scale: 1.5, style: 'transform: scale(1.5); margin-left: 90px' },
])('a tracker in a column of $width pixels is $tier and drawn at $scale', ({ width, tier, scale, style }) => {
  vi.spyOn(Element.prototype, 'clientWidth', 'get').mockReturnValue(width)
  vi.spyOn(Element.prototype, 'clientHeight', 'get').mockReturnValue(1000)
  const { container } = render(
    <BezelFit>
      <View />
    </BezelFit>,
  )
  expect(JSON.parse(container.textContent!)).toEqual({ tier, width, height: 1000, scale })
  expect(container.querySelector('[data-bezel-fit] > div')?.getAttribute('style') ?? '').toContain(style)
})
