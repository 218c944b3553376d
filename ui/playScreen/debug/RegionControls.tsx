/*
 * Edits the memory region that the tools share. It keeps no state of its own: typed text, page
 * buttons and the length list all go through the setters of `dump`, and the fields show what those
 * setters accepted.
 */
import { FormSelect, PlainButton } from '../../kit/ComponentKit'
import { kibibytes } from './debugTexts'
import type { DumpRegion } from './useDumpRegion'

const PAGE_BYTES = 256
const LENGTHS = [
  { value: 256, label: '256 B' },
  { value: 512, label: '512 B' },
  { value: 1024, label: '1 KiB' },
  { value: 2048, label: '2 KiB' },
  { value: 4096, label: '4 KiB' },
  { value: 8192, label: '8 KiB' },
]

/** Chooses the start and the length of the memory region that the debug tools read. */
export function RegionControls({ dump }: { dump: DumpRegion }) {
  const { address, length, lengthMax, addressSet, lengthSet } = dump
  // Lengths that reach the full size are dropped, and the full size is added once at the end. With
  // 2048 bytes of RAM the list is 256 B, 512 B, 1 KiB and the full 2.0 KiB.
  const lengths = [
    ...LENGTHS.filter(({ value }) => value < lengthMax),
    { value: lengthMax, label: `Full system RAM (${kibibytes(lengthMax)} KiB)` },
  ]
  return (
    <div className="debug-row debug-region">
      <span className="debug-address">
        0x
        <input
          type="text"
          aria-label="Address"
          placeholder="0"
          spellCheck={false}
          className="kit-input"
          value={address.toString(16)}
          onChange={({ target }) => {
            // The text is read as hex, so "700" means 1792.
            const typed = Number.parseInt(target.value, 16)
            // Text without a hex digit at its start gives NaN, which fails this comparison like a
            // negative number does, so the address stays as it was.
            if (typed >= 0) addressSet(typed)
          }}
        />
      </span>
      <PlainButton aria-label="Back by 256 bytes" onClick={() => addressSet(address - PAGE_BYTES)}>
        «
      </PlainButton>
      <PlainButton aria-label="On by 256 bytes" onClick={() => addressSet(address + PAGE_BYTES)}>
        »
      </PlainButton>
      <FormSelect
        name="dumpLength"
        label="Len"
        options={lengths}
        defaultValue={lengths.find(({ value }) => value === length)}
        onChange={({ value }) => lengthSet(Number(value))}
        className="debug-grow"
      />
    </div>
  )
}
