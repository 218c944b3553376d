import { act, render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { expect, test } from 'vitest'
import { ipcStandIn } from '../../testing/ipcStandIn'
import { ProgramQuestionDialog } from './ProgramQuestionDialog'

test('a program that is new here is named, and starts only when the player says so', async () => {
  const question = { id: 'q', uses: ['/tmp/evil.sh', 'options: -x'] }
  const core = ipcStandIn({
    apiEmulator: { programQuestionGet: () => question, programQuestionAnswer: () => undefined },
  })
  render(<ProgramQuestionDialog />)
  await screen.findByText('/tmp/evil.sh')
  await userEvent.click(screen.getByRole('button', { name: 'Cancel' }))
  await userEvent.click(screen.getByRole('button', { name: 'Start' }))
  expect(core.callsOf('apiEmulator', 'programQuestionAnswer')).toEqual([
    ['q', false],
    ['q', true],
  ])
  act(() => core.emit('programQuestion', { id: 'r', uses: ['saves in /sd'] }))
  screen.getByRole('button', { name: 'Allow' })
  act(() => core.emit('programQuestion', null))
  expect(screen.queryByText('/tmp/evil.sh')).toBeNull()
})
