import { expect, test } from 'vitest'
import { type CollectionRule, type CollectionRuleGame, collectionRuleMatches } from './collectionRule'

const game: CollectionRuleGame = { systemCode: 'NES', title: 'Super C', year: 1990, developer: null, genre: 'Shooter' }

test.each<[string, CollectionRule, Partial<CollectionRuleGame>, boolean]>([
  ['words at the end of a title', { words: ['Super C'] }, {}, true],
  ['words that only begin a longer word', { words: ['Super C'] }, { title: 'Super Castlevania IV' }, false],
  ['words found whole after a longer word', { words: ['Ys'] }, { title: 'Ysgard and Ys' }, true],
  ['an accented letter goes on with the word', { words: ['Pok'] }, { title: 'Pokémon Red' }, false],
  ['one condition that fails', { words: ['Super C'], systems: ['SNES'] }, {}, false],
  ['a year that is not known', { years: [1975, 2025] }, { year: null }, false],
  ['a game named by system and title', { games: ['SNES/Ranma 1/2'] }, { systemCode: 'SNES', title: 'Ranma 1/2' }, true],
])('%s', (_name, rule, changes, isMatch) => {
  expect(collectionRuleMatches(rule, { ...game, ...changes })).toBe(isMatch)
})
