/*
 * Walks between a list and a game page in a memory router to check what `screenPlaces` keeps for a
 * location and when it drops it. Going back restores scroll place and focus; going on to the same
 * location finds neither.
 */
import { render, screen, waitFor } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { useEffect, useState } from 'react'
import { MemoryRouter, Route, Routes } from 'react-router'
import { expect, test } from 'vitest'
import { useFocusReturn, useScrollPlace } from './screenPlaces'
import { useHistoryNavigate } from './useHistoryNavigate'

const games = ['Pong', 'Chess', 'Golf']

/** A list that takes a moment to load. */
function ListPage() {
  const { navigate } = useHistoryNavigate()
  const [scrollTop, scrollTopSave] = useScrollPlace()
  const [shown, setShown] = useState<string[]>([])
  // The buttons are missing when the page is first drawn, so focus can return only once the
  // `MutationObserver` of `useFocusReturn` sees them arrive.
  useEffect(() => void setTimeout(() => setShown(games), 20), [])
  return (
    <>
      <p>Scrolled to {scrollTop}</p>
      <input aria-label="Search" />
      {shown.map((title) => (
        <button
          key={title}
          type="button"
          onClick={() => {
            // Kept for `/list` without drawing anew: the paragraph shows it only after the page is
            // mounted again.
            scrollTopSave(700)
            navigate('/game')
          }}
        >
          {title}
        </button>
      ))}
    </>
  )
}

function GamePage() {
  const { back, navigate } = useHistoryNavigate()
  return (
    <>
      <button type="button" onClick={back}>
        Back
      </button>
      <button type="button" onClick={() => navigate('/list')}>
        To the list
      </button>
    </>
  )
}

function Layout() {
  // Stands above the routes, so it stays mounted and reacts to each change of location. The `main`
  // below matters too: focus is noted and sought only inside it.
  useFocusReturn()
  return (
    <main>
      <Routes>
        <Route path="/list" element={<ListPage />} />
        <Route path="/game" element={<GamePage />} />
      </Routes>
    </main>
  )
}

test('whoever comes back finds focus and place again, and a list that is opened anew begins at its top', async () => {
  render(
    <MemoryRouter initialEntries={['/list']}>
      <Layout />
    </MemoryRouter>,
  )
  const chess = await screen.findByText('Chess')
  // The simulated page marks the focus only where it comes from a field.
  screen.getByLabelText('Search').focus()
  chess.focus()
  // By key, since a control without visible focus is not noted on leaving.
  await userEvent.keyboard('{Enter}')
  await userEvent.click(screen.getByText('Back'))
  await waitFor(() => expect(document.activeElement?.textContent).toBe('Chess'))
  expect(screen.getByText('Scrolled to 700')).toBeTruthy()

  await userEvent.keyboard('{Enter}')
  // `screenLeave` clears the location gone on to, so both the 700 and the noted `Chess` are
  // dropped.
  await userEvent.click(screen.getByText('To the list'))
  await screen.findByText('Chess')
  expect(screen.getByText('Scrolled to 0')).toBeTruthy()
  expect(document.activeElement).toBe(document.body)
})
