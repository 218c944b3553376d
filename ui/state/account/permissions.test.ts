/*
 * Checks who may author challenges: an administrator even without any beta features, and a plain
 * user only when the flag is the boolean true, not the string 'true'.
 */
import { expect, test } from 'vitest'
import { UserType } from '../../../common/enumerations'
import type { BetaFeatures } from '../../../common/records'
import { canAuthorChallenges } from './permissions'

test('challenges are authored by administrators and by those to whom it was granted', () => {
  expect(canAuthorChallenges(null, UserType.ADMIN)).toBe(true)
  expect(canAuthorChallenges({ challenge_author: true }, UserType.USER)).toBe(true)
  expect(canAuthorChallenges({ challenge_author: 'true' } as unknown as BetaFeatures, UserType.USER)).toBe(false)
})
