// What a worker job tells the core before its result. The result itself has no `type`, and is the last message.
export interface WorkerLogMessage {
  type: 'log'
  level: 'info' | 'warn' | 'error' | 'debug'
  data: string
}

export interface WorkerProgressMessage {
  type: 'progress'
  /** The worker's name, or the id of the job that waits for it. */
  id: string
  stage: 'download' | 'extract' | 'verify' | 'matching' | 'scanning'
  percent: number
  current?: number
  total?: number
}

/** A long list of the result, which comes before it. */
export interface WorkerListMessage {
  type: 'list'
  name: string
  /** Each a packed list. */
  pieces: Uint8Array[]
}
