export const kibibytes = (bytes: number): string => (bytes / 1024).toFixed(1)
/** A number in decimal and hexadecimal, such as "10 · 0x0A". */
export const byteText = (value: number): string => `${value} · 0x${value.toString(16).toUpperCase().padStart(2, '0')}`
