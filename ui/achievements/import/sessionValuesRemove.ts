/** A copy of a page without what belongs to the session of the player who is signed in there. */
export function sessionValuesRemove(html: string): string {
  const page = new DOMParser().parseFromString(html, 'text/html')
  for (const field of page.querySelectorAll('input[type="hidden" i]')) field.setAttribute('value', '')
  for (const mark of page.querySelectorAll('meta[name="csrf-token" i]')) mark.setAttribute('content', '')
  return page.documentElement.outerHTML
}
