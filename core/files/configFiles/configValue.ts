export function configValueText(value: unknown): string {
  return String(value ?? '')
}

/** For a value between double quotes. Backslashes stay single: Windows paths hold them. */
export function configValueEscape(value: unknown): string {
  return configValueText(value).replaceAll('"', '\\"')
}
