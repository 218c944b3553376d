import { workerStart } from './protocol/workerStart'
import { hashFile } from './readers/romHash'

void workerStart('romFileHash', async ({ path, systemCode }) => {
  try {
    return { hash: await hashFile(path, systemCode) }
  } catch (error) {
    return { hash: null, error: (error as Error).message }
  }
})
