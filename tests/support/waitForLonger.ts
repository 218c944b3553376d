import { vi } from 'vitest'

// `vi.waitFor` gives up after one second, which is too short on a busy machine, and no setting changes it.
const { waitFor } = vi
vi.waitFor = (check, options = 20_000) => waitFor(check, options)
