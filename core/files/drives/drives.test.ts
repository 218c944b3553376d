import { describe, expect, test } from 'vitest'
import { mountsParse, volumesParse } from './diskDrivesGet'
import { windowsDrivesGet } from './windowsDrives'

describe('the drives of Windows', () => {
  const labels = JSON.stringify([
    { DeviceID: 'D:', VolumeName: 'Games' },
    { DeviceID: 'C:', VolumeName: '' },
    { DeviceID: 'Z:', VolumeName: 'Nas' },
  ])
  const drivesOf = (letters: string, answers: { labels?: string; network?: string }) =>
    windowsDrivesGet({
      folderExists: async (path) => letters.includes(path[0]),
      async powerShellRun(command) {
        const answer = command.includes('LogicalDisk') ? answers.labels : answers.network
        if (answer === undefined) throw new Error('spawn powershell.exe ENOENT')
        return answer
      },
    })

  test.each([
    {
      name: 'a network drive that answers like a disk stands once',
      found: 'ACDZ',
      answers: { labels, network: '{"Name":"Z","DisplayRoot":"\\\\\\\\nas\\\\roms"}' },
      drives: ['C: ', 'D: Games', 'Z: Nas', 'A: '],
    },
    {
      name: 'a network drive that sleeps comes last, with its address',
      found: 'C',
      answers: { labels: '', network: '[{"Name":"Z","DisplayRoot":"\\\\\\\\nas\\\\roms"}]' },
      drives: ['C: ', 'Z: \\\\nas\\roms'],
    },
    { name: 'without PowerShell the letters are enough', found: 'DE', answers: {}, drives: ['D: ', 'E: '] },
    { name: 'there is always one', found: '', answers: { labels: 'no JSON', network: '' }, drives: ['C: '] },
  ])('$name', async ({ found, answers, drives }) => {
    expect((await drivesOf(found, answers)).map(({ letter, label }) => `${letter} ${label}`)).toEqual(drives)
  })
})

test('the volumes of macOS are named as their folders are', () => {
  const output = `total 0
drwxr-xr-x   5 root  wheel  160 Dec 20 09:12 .
drwxr-xr-x  20 root  wheel  640 Nov  2  2025 ..
lrwxr-xr-x   1 root  wheel    1 Dec 20 09:11 Macintosh HD -> /
drwxrwxr-x@  9 me    staff  306 Dec 21 18:40 Old  Games
`
  expect(volumesParse(output).map(({ letter }) => letter)).toEqual(['Macintosh HD', 'Old  Games'])
})

test('the drives of Linux are what is mounted', () => {
  const output =
    'sda      \n├─sda1   /\n├─sda2   \n│ └─home /home\n└─sda3   [SWAP]\nsdb\n└─home   /home\nsdc1     /media/me/My Disk\n'
  expect(mountsParse(output)).toEqual([
    { letter: '/', label: '├─sda1' },
    { letter: '/home', label: '└─home' },
    { letter: '/media/me/My Disk', label: 'sdc1' },
  ])
})
