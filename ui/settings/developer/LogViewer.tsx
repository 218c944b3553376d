import { format } from 'date-fns'
import { useEffect, useState } from 'react'
import './logViewer.css'

export type LogKind = 'combined' | 'error'

interface LogEntry {
  timestamp: string
  level: string
  message: unknown
  /** Begins anew with each start of the program. */
  seq?: number
}

const REFRESH_MS = 5000

/** The last lines of one log, newest first, for as long as it is on the screen. */
export function LogViewer({ kind }: { kind: LogKind }) {
  const [entries, setEntries] = useState<LogEntry[]>([])
  useEffect(() => {
    let isCurrent = true
    let hasFailed = false
    const refresh = async () => {
      try {
        const text = await ipc.apiLogger.logsGet(kind)
        if (isCurrent) setEntries(logEntriesRead(text))
        hasFailed = false
      } catch (error) {
        // The failure lands in the log that is shown: told every 5 s, it would push everything else out.
        if (!hasFailed) console.error(`[LogViewer] The ${kind} log could not be read:`, error)
        hasFailed = true
      }
    }
    void refresh()
    const timer = setInterval(refresh, REFRESH_MS)
    return () => {
      isCurrent = false
      clearInterval(timer)
    }
  }, [kind])

  if (entries.length === 0) return <p className="py-6 text-compact text-steel">No logs found.</p>
  return (
    // biome-ignore lint/a11y/noNoninteractiveTabindex: arrow keys scroll the list.
    <ol className="log-viewer" tabIndex={0} aria-label={kind === 'error' ? 'Error log' : 'Combined log'}>
      {entries.map(({ timestamp, level, message, seq }, index) => (
        // Rows that stay the same elements keep the reader's place when new lines come in above them.
        <li key={seq === undefined ? index : `${timestamp} ${seq}`}>
          <time dateTime={timestamp}>
            <span>{format(new Date(timestamp), 'yyyy-MM-dd')}</span>
            <span>{format(new Date(timestamp), 'HH:mm:ss.SSS')}</span>
          </time>
          <strong data-level={level}>{level}</strong>
          <span className="log-viewer-message">
            {typeof message === 'string' ? message : JSON.stringify(message, null, 2)}
          </span>
        </li>
      ))}
    </ol>
  )
}

/** A line that a crash cut off, or that is no entry, is passed over. */
export function logEntriesRead(text: string): LogEntry[] {
  const entries = text.split('\n').flatMap((line) => {
    if (!line.trim()) return []
    try {
      const entry = JSON.parse(line) as LogEntry | null
      return entry && !Number.isNaN(Date.parse(entry.timestamp)) ? [entry] : []
    } catch {
      return []
    }
  })
  return entries
    .sort((one, other) => (one.timestamp < other.timestamp ? -1 : one.timestamp > other.timestamp ? 1 : 0))
    .reverse()
}
