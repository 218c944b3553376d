// The messages of a worker job before its result. The result itself has no `type`, and is the last message.
export interface WorkerLogMessage {
  type: 'log'
  level: 'info' | 'warn' | 'error' | 'debug'
  data: string
}

export interface WorkerProgressMessage {
  type: 'progress'
  /** The worker's name, or the id of the queue's job that runs it. */
  id: string
  stage: 'download' | 'extract' | 'verify' | 'matching' | 'scanning'
  percent: number
  current?: number
  total?: number
}

/** The long lists of a job's input, by name, each as parts packed with `serialize` of node:v8. */
export interface PackedInput {
  packedLists: Record<string, Uint8Array[]>
}

/** A long list of the result, sent before the result itself. */
export interface WorkerListMessage {
  type: 'list'
  name: string
  /** Each is a part of the list, packed with `serialize` of node:v8. */
  pieces: Uint8Array[]
}
