export function configValueText(value: unknown): string {
  return String(value ?? '')
}

/** Escapes a value for double quotes. Backslashes are not doubled, because emulators read Windows paths as they are. */
export function configValueEscape(value: unknown): string {
  return configValueText(value).replaceAll('"', '\\"')
}
