/** Masks a credential. Only the first and last characters of longer values stay readable. */
export const credentialMask = (value: string): string => {
  const shown = value.length > 4 ? 2 : 0
  const hidden = '*'.repeat(value.length - 2 * shown)
  return value.slice(0, shown) + hidden + value.slice(value.length - shown)
}
