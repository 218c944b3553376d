import { expect, test } from 'vitest'
import { parseVdf } from './parseVdf'

test.each([
  {
    what: 'blocks, comments and values on Windows lines',
    text: '// made by Steam\r\n"AppState"\r\n{\r\n\t"name"\t\t"Star Quest"\r\n\t"none"\t""\r\n}\r\n',
    read: { AppState: { name: 'Star Quest', none: '' } },
  },
  { what: 'a Windows path as written', text: '"path" "D:\\\\Games"', read: { path: 'D:\\\\Games' } },
  { what: 'the later of two values', text: '"a" "1"\n"a" "2"', read: { a: '2' } },
  { what: 'what follows a brace too many', text: '}\n"a"\n{\n}\n}\n}\n"b" "1"', read: { a: {}, b: '1' } },
  { what: 'a file that ends early', text: '"a"\n{\n"b" "1"\n"c', read: { a: { b: '1' } } },
])('reads $what', ({ text, read }) => {
  expect(parseVdf(text)).toEqual(read)
})

test('a key named like a prototype is a key', () => {
  const read = parseVdf('"__proto__"\n{\n"path" "/games"\n}')
  expect(Object.entries(read)).toEqual([['__proto__', { path: '/games' }]])
  expect('path' in {}).toBe(false)
})
