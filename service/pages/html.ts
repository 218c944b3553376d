/**
 * Builds the HTML pages of the service as answers with status, type, headers and bytes.
 * `messagePage` fills a mark, a heading and a sentence into `page`, which wraps markup in the
 * shared style and logo. A title goes in raw, as `page` escapes it itself, while content goes in
 * as it stands and its maker must run outside text through `escaped`. That turns five signs into
 * numeric references in one pass, so a double quote with code 34 becomes `&#34;` and the `&` it
 * adds is not escaped again.
 */
export const escaped = (text: string) => text.replace(/[&<>"']/g, (sign) => `&#${sign.charCodeAt(0)};`)

/**
 * Works without any script: the radio inputs are only made transparent, so they can still take the
 * keyboard focus, and `:has` colours the row around the checked one. The `.name` and `.password`
 * blocks stay hidden until a radio with the value `new` or `password` is checked, so these class
 * names and values must match the markup of the sign-in form.
 */
const STYLE = `
:root { color-scheme: dark; --back: #0d1117; --panel: #111820; --line: #1f2937; --text: #f3f4f6; --soft: #9ca3af; --accent: #f59e0b; }
* { box-sizing: border-box }
body { margin: 0; min-height: 100vh; display: grid; place-items: center; padding: 32px 16px; color: var(--text);
  font: 15px/1.5 "Inter Variable", Inter, system-ui, "Segoe UI", Roboto, "Noto Sans", sans-serif;
  background: radial-gradient(900px 500px at 50% -10%, #2a1d14 0, transparent 70%), var(--back) }
main { width: min(440px, 100%); background: var(--panel); border: 1px solid var(--line); border-radius: 18px; padding: 32px;
  box-shadow: 0 30px 80px #0008 }
.brand { display: flex; align-items: center; gap: 10px; font-weight: 650; letter-spacing: .02em; margin-bottom: 24px }
h1 { font-size: 24px; line-height: 1.25; letter-spacing: -.01em; margin: 0 0 6px; font-weight: 650 }
p { margin: 0 0 20px; color: var(--soft) }
.code { font: 600 22px/1 ui-monospace, "SF Mono", Menlo, Consolas, monospace; letter-spacing: .14em; text-align: center;
  padding: 16px; border-radius: 12px; background: #0d1117; border: 1px solid var(--line); margin: 0 0 20px }
.choice { display: flex; gap: 14px; align-items: center; padding: 12px 14px; border: 1px solid var(--line); border-radius: 12px;
  margin-bottom: 8px; cursor: pointer; transition: border-color .12s, background .12s }
.choice:hover { background: #161f2a }
.choice:has(input:checked) { border-color: var(--accent); background: #f59e0b14 }
.choice:has(input:focus-visible) { outline: 2px solid var(--accent); outline-offset: 2px }
.choice input { position: absolute; opacity: 0 }
.choice img, .choice .plus { width: 42px; height: 42px; border-radius: 50%; flex: none; display: grid; place-items: center;
  background: #1f2937; color: var(--soft); font-size: 22px }
.choice b { display: block; font-weight: 600 }
.choice small { color: var(--soft); font-size: 13px }
input:not([type=radio]) { width: 100%; font: inherit; color: inherit; background: #0d1117; border: 1px solid var(--line);
  border-radius: 10px; padding: 11px 14px; margin: 0 0 12px }
input:not([type=radio]):focus { outline: 2px solid var(--accent); border-color: transparent }
.name, .password { display: none; margin-top: 4px }
form:has(input[value=new]:checked) .name, form:has(input[value=password]:checked) .password { display: block }
button { width: 100%; font: inherit; font-weight: 600; color: #0d1117; background: var(--accent); border: 0; border-radius: 12px;
  padding: 13px; margin-top: 12px; cursor: pointer }
button:hover { filter: brightness(1.1) }
button:focus-visible { outline: 2px solid #fff; outline-offset: 2px }
.mark { width: 56px; height: 56px; border-radius: 50%; display: grid; place-items: center; background: #3ecf8e22; color: #3ecf8e;
  font-size: 28px; margin-bottom: 18px }
.mark.bad { background: #ffb45422; color: #ffb454 }
`

/**
 * Hidden from screen readers, since `page` writes the name as text right after it.
 */
const LOGO = `<svg width="30" height="30" viewBox="0 0 64 64" aria-hidden="true"><rect x="1" y="1" width="62" height="62" rx="15" fill="#0d1117" stroke="#30363d" stroke-width="2"/><path d="M14 17 32 49 50 17" fill="none" stroke="#f59e0b" stroke-width="10" stroke-linejoin="round" stroke-linecap="round"/><circle cx="32" cy="17.5" r="5.5" fill="#f59e0b"/></svg>`

/** One page of the service's web site. `content` is markup: escape what comes from outside. */
export const page = (title: string, content: string, status = 200) => ({
  status,
  mime: 'text/html; charset=utf-8',
  headers: { 'Cache-Control': 'no-store' },
  bytes: Buffer.from(`<!doctype html>
<html lang="en">
<meta charset="utf-8">
<meta name="viewport" content="width=device-width">
<title>${escaped(title)} · Vantor</title>
<style>${STYLE}</style>
<main>
<div class="brand">${LOGO}Vantor</div>
${content}
</main>
</html>`),
})

/**
 * The title is escaped here for the heading and by `page` for the title element, each time from
 * the raw text, so callers must not escape it first. `isGood` changes the mark alone, and the
 * status stays 200.
 */
export const messagePage = (title: string, text: string, isGood = true) =>
  page(
    title,
    `<div class="mark${isGood ? '' : ' bad'}">${isGood ? '✓' : '!'}</div><h1>${escaped(title)}</h1><p>${escaped(text)}</p>`,
  )
