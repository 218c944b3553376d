import { act, renderHook } from '@testing-library/react'
import type { ReactNode } from 'react'
import { MemoryRouter, useLocation } from 'react-router'
import { beforeEach, expect, test } from 'vitest'
import { useNavHistoryStore } from './NavHistoryStore'
import { useHistoryNavigate } from './useHistoryNavigate'

beforeEach(() => {
  useNavHistoryStore.setState(useNavHistoryStore.getInitialState(), true)
})

test('back and forward return to the very location, and a fresh step empties the way forward', () => {
  const wrapper = ({ children }: { children: ReactNode }) => (
    <MemoryRouter initialEntries={['/a?code=NES']}>{children}</MemoryRouter>
  )
  const { result } = renderHook(() => ({ ...useHistoryNavigate(), location: useLocation() }), { wrapper })
  const shown = () => `${result.current.location.pathname}${result.current.location.search}`
  const step = (move: () => unknown) => {
    act(() => void move())
    return shown()
  }
  step(() => result.current.navigate('/b'))
  step(() => result.current.navigate('/c'))
  expect(step(() => result.current.back())).toBe('/b')
  expect(step(() => result.current.back())).toBe('/a?code=NES')
  expect(result.current.back()).toBe(false)
  expect(step(() => result.current.forward())).toBe('/b')

  step(() => result.current.navigate('/b'))
  expect(useNavHistoryStore.getState()).toMatchObject({ history: ['/a?code=NES'], forwardHistory: ['/c'] })
  step(() => result.current.navigate('/d'))
  expect(useNavHistoryStore.getState()).toMatchObject({ history: ['/a?code=NES', '/b'], forwardHistory: [] })
  expect(result.current.forward()).toBe(false)
})
