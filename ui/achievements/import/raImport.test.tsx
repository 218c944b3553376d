import { fireEvent, render, screen } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { AppToastHost } from '../../kit/AppToasts'
import { answerLater } from '../../testing/answerLater'
import { ipcStandIn } from '../../testing/ipcStandIn'
import { RaImportBrowser } from './RaImportBrowser'

/**
 * A hidden field beside a visible one lets a test tell a cleared value from a form that is lost
 * altogether.
 */
const HTML =
  '<form><input type="hidden" name="_token" value="secret"><input name="q" value="kept"></form><a href="/game/1">A</a>'

function browserOpen(viewAnswer: (operation: string) => unknown = () => ({ ok: true })) {
  const operations: string[] = []
  const page = { key: 'summer', url: 'https://ra.example/event/2', title: 'Summer', type: 'EVENT' as const }
  // The count also decides the staleness: 2 is listed as stale, and once an import has set it to 9
  // the next list answer says current.
  let itemCount = 2
  const core = ipcStandIn({
    apiVantor: {
      raDesktopImportPagesGet: () => [{ ...page, itemCount, isStale: itemCount === 2 }],
      raDesktopImportPage: () => {
        itemCount = 9
        return { gameCount: itemCount }
      },
    },
    'embedded-ra-import-browser': (operation) => {
      operations.push(operation)
      if (operation === 'extract') return { url: page.url, title: '', text: '', html: HTML, htmlTruncated: false }
      if (operation === 'navigationState') return { canGoBack: false, canGoForward: false, url: page.url }
      return viewAnswer(operation)
    },
  })
  const { unmount } = render(<RaImportBrowser />)
  render(<AppToastHost />)
  return { core, operations, unmount }
}

test('an imported page is counted, and holds nothing of the session of the player', async () => {
  const { core } = browserOpen()
  fireEvent.click(await screen.findByRole('button', { name: /Summer.*Event · 2 items · stale/ }))
  // The event carries no state itself. It makes the view ask for navigationState, and since that
  // answer comes later, the button has to be waited for.
  core.emit('embedded-ra-import-browser-nav')
  await vi.waitFor(() =>
    expect(screen.getByRole('button', { name: 'Parse & Import' })).toHaveProperty('disabled', false),
  )
  fireEvent.click(screen.getByRole('button', { name: 'Parse & Import' }))
  await screen.findByText('Imported 9 items.')
  await screen.findByRole('button', { name: /Event · 9 items · current/ })
  const [[, sent]] = core.callsOf('apiVantor', 'raDesktopImportPage') as [[string, { html: string }]]
  expect(sent.html).not.toContain('secret')
  expect(sent.html).toContain('kept')
})

test('a view that opens after the player has left the screen is closed again', async () => {
  // Only the answer to 'open' is held back; the other operations of the view are answered at once,
  // so the order of leaving and opening is fixed by the test and not by timing.
  const opened = answerLater<unknown>()
  const { operations, unmount } = browserOpen((operation) => (operation === 'open' ? opened.answer() : { ok: true }))
  fireEvent.click(await screen.findByRole('button', { name: /Summer/ }))
  unmount()
  expect(operations.at(-1)).toBe('close')
  opened.resolve({ ok: true })
  await vi.waitFor(() => expect(operations.filter((operation) => operation === 'close')).toHaveLength(2))
  expect(operations).not.toContain('loadUrl')
})
