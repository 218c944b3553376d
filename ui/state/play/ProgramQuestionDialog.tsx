import { useEffect, useState } from 'react'
import type { ProgramQuestion } from '../../../common/channel/emulator'
import { toastError } from '../../kit/AppToasts'
import { ConfirmDialog } from '../../kit/dialog/ConfirmDialog'
import { ipcErrorMessage } from '../loader/channelErrors'

const PROGRAM_TEXT = {
  title: 'Start this program?',
  message: 'It was not installed, registered or found by Vantor on this computer. Start it only if you know it.',
  confirmLabel: 'Start',
}
const FOLDER_TEXT = {
  title: 'Use this folder?',
  message: 'It was not chosen on this computer. What lies there can go to the cloud. Allow it only if you know it.',
  confirmLabel: 'Allow',
}

/** A launch waits for this answer: the service's record names a program or a folder that this computer does not know. */
export function ProgramQuestionDialog() {
  const [question, setQuestion] = useState<ProgramQuestion | null>(null)

  useEffect(() => {
    let isLate = false
    const unsubscribe = ipc.apiEmulator.onProgramQuestion((latest) => {
      isLate = true
      setQuestion(latest)
    })
    // The page may have been loaded again while the launch waits.
    ipc.apiEmulator.programQuestionGet().then(
      (first) => !isLate && setQuestion(first),
      (error) => console.error('[ProgramQuestionDialog] The question could not be read:', error),
    )
    return () => {
      isLate = true
      unsubscribe()
    }
  }, [])

  if (!question) return null
  const text = question.uses.every((use) => /^(saves|settings|BIOS files) in /.test(use)) ? FOLDER_TEXT : PROGRAM_TEXT
  const answer = (isAllowed: boolean) => {
    ipc.apiEmulator
      .programQuestionAnswer(question.id, isAllowed)
      .catch((error) => void toastError(ipcErrorMessage(error)))
  }
  return (
    <ConfirmDialog
      key={question.id}
      isOpen
      {...text}
      type="info"
      isWorking={false}
      onConfirm={() => answer(true)}
      onClose={() => answer(false)}
    >
      <ul className="mt-4 flex flex-col gap-2 text-bright text-compact">
        {question.uses.map((use) => (
          <li key={use} className="break-all">
            {use}
          </li>
        ))}
      </ul>
    </ConfirmDialog>
  )
}
