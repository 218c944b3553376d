import { expect, test } from 'vitest'
import { challengeFramesLabel } from './challengeTime'

test.each([
  [0, '—'],
  [741, '12.35s'],
  [3599, '59.98s'],
  [3600, '1:00.00'],
  [3930, '1:05.50'],
])('%i frames read %s', (frames, label) => expect(challengeFramesLabel(frames)).toBe(label))
