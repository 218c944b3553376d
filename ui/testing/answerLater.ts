/** An answer that comes when the test says so. */
export function answerLater<Answer>() {
  let resolve!: (answer: Answer) => void
  const promise = new Promise<Answer>((settle) => {
    resolve = settle
  })
  return { answer: () => promise, resolve }
}
