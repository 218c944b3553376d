import { expect, test } from 'vitest'
import { JobStatus, JobType } from '../../../common/enumerations'
import { jobContextLabel, jobStatusText } from './jobTexts'

test.each([
  { type: JobType.SYSTEM_GAMES_SCAN, status: JobStatus.BLOCKED, stage: 'scanning', text: 'Queued' },
  { type: JobType.EMULATOR_INSTALL, stage: 'Extract', text: 'Extracting' },
  { type: JobType.EMULATOR_INSTALL, stage: 'Writing settings', text: 'Installing' },
  { type: JobType.EMULATOR_CORE_UNINSTALL, stage: undefined, text: 'Uninstalling' },
  { type: JobType.APP_UPDATE_DOWNLOAD, stage: 'Downloading update', text: 'Processing' },
])('a job of type $type in the stage $stage reads "$text"', ({ type, status = JobStatus.RUNNING, stage, text }) => {
  expect(jobStatusText({ type, status }, stage)).toBe(text)
})

test('a job is named after its system, else after the first title in its options', () => {
  const options = { emulator: { title: 'An emulator' }, core: { title: '' }, gameTitle: 'A game' }
  expect(jobContextLabel({ systemCode: 'SNES', options })).toBe('SNES')
  expect(jobContextLabel({ systemCode: null, options })).toBe('An emulator')
  expect(jobContextLabel({ systemCode: null })).toBeUndefined()
})
