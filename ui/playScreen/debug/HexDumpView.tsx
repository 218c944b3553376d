import { type CSSProperties, useState } from 'react'
import { HEX_LINE_BYTES, hexLine } from '../../webEmulator/memory/hexDump'

const LINE_HEIGHT = 17
/** A few more lines than fit into the view. */
const LINES_DRAWN = 44

interface HexDumpViewProps {
  bytes: Uint8Array
  /** The address of the first byte. */
  address: number
}

/** Draws only the visible lines: a console can have megabytes of memory, and they are read several times a second. */
export function HexDumpView({ bytes, address }: HexDumpViewProps) {
  const [lineTop, setLineTop] = useState(0)
  const lineCount = Math.ceil(bytes.length / HEX_LINE_BYTES)
  const first = Math.max(0, Math.min(lineTop, lineCount - LINES_DRAWN))
  const lines = Array.from({ length: Math.min(LINES_DRAWN, lineCount) }, (_, at) =>
    hexLine(bytes, (first + at) * HEX_LINE_BYTES, address),
  )
  return (
    <div
      className="debug-dump"
      onScroll={({ currentTarget }) => setLineTop(Math.floor(currentTarget.scrollTop / LINE_HEIGHT))}
    >
      <div style={{ height: lineCount * LINE_HEIGHT }}>
        <pre
          style={
            {
              lineHeight: `${LINE_HEIGHT}px`,
              transform: `translateY(${first * LINE_HEIGHT}px)`,
              '--line-length': lines.at(-1)?.length,
            } as CSSProperties
          }
        >
          {lines.join('\n')}
        </pre>
      </div>
    </div>
  )
}
