import { expect, test } from 'vitest'
import type { UserFile } from '../../../common/records'
import { orderUserFiles } from './orderUserFiles'

test('files are offered by region, version and disc, with the default file first', () => {
  const file = (id: string, region: string, version: string | null = null, discNumber: number | null = null) =>
    ({ id, region, version, discNumber }) as UserFile
  const files = [
    file('no version', 'US'),
    file('de', 'DE'),
    file('eu', 'EU'),
    file('jp', 'JP'),
    file('b', 'US', '1.1'),
    file('disc 2', 'US', '1.0', 2),
    file('disc 1', 'US', '1.0', 1),
  ]
  const sorted = ['disc 1', 'disc 2', 'b', 'no version', 'jp', 'eu', 'de']
  const ids = (defaultId?: string) => orderUserFiles(files, defaultId).map(({ id }) => id)
  expect(ids()).toEqual(sorted)
  expect(ids('gone')).toEqual(sorted)
  expect(ids('eu')).toEqual(['eu', ...sorted.filter((id) => id !== 'eu')])
  expect(orderUserFiles(null)).toEqual([])
})
