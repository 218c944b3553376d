import type { Page } from 'playwright-core'
import { vi } from 'vitest'

/** Answers the dialog for files or folders that the program shows next: with a path, or with null for none. */
export async function pathDialogAnswer(page: Page, title: string, path: string | null) {
  const dialog = await vi.waitFor(async () => {
    // The dialog is ready when it shows its start folder.
    for (const other of page.context().pages())
      if ((await other.title()) === title && (await other.getByLabel('Path').inputValue())) return other
    throw new Error(`There is no dialog "${title}"`)
  })
  if (path !== null) await dialog.getByLabel('Path').fill(path)
  // The click closes the dialog, and `click()` fails when the page closes before it has returned.
  await dialog.locator(path === null ? '#cancel' : '#choose').evaluate((button) => {
    setTimeout(() => (button as { click(): void }).click())
  })
}
