// The style sheet of all small windows, with the UI's colours, fonts and controls. It does not load the UI's own style
// sheet, because a small window may have to report that the UI's files are broken.

/** The paths at which the build puts the fonts of the UI. Without them the system's fonts are used. */
const FONTS = `
  @font-face { font-family: Inter; font-weight: 100 900; src: url(/fonts/inter-latin-wght-normal.woff2) }
  @font-face { font-family: "JetBrains Mono"; font-weight: 100 800; src: url(/fonts/jetbrains-mono-latin-wght-normal.woff2) }`

export const SMALL_WINDOW_COLOUR = '#0d1117'

export const SMALL_WINDOW_STYLE = `${FONTS}
  :root { --deep: ${SMALL_WINDOW_COLOUR}; --base: #111820; --elevated: #1f2937; --muted: #374151; --primary: #9ca3af;
    --bright: #fff; --accent: #f59e0b; --gradient: linear-gradient(100deg, #f59e0b, #dc2626) }
  html { background: var(--deep); color: var(--primary); color-scheme: dark; font: 14px/20px Inter, system-ui, sans-serif;
    font-feature-settings: "cv11", "ss03"; -webkit-font-smoothing: antialiased; overflow: hidden; user-select: none }
  * { box-sizing: border-box; scrollbar-width: thin }
  html { scrollbar-color: #9ca3af4d transparent }
  body, h1, p { margin: 0 }
  h1 { color: var(--bright); font-size: 16px; font-weight: 600; line-height: 24px }
  :focus-visible { outline: 2px solid var(--accent); outline-offset: 2px }
  ::selection { background: #f59e0b59; color: var(--bright) }
  button { color: inherit; font: inherit }
  .button { height: 38px; min-width: 96px; padding: 0 16px; border: 1px solid var(--muted); border-radius: 8px;
    background: var(--elevated); color: var(--bright); font-weight: 500; white-space: nowrap; transition: border-color 150ms }
  .button:hover { border-color: var(--accent) }
  .button.main { border: 0; background: var(--gradient); box-shadow: inset 0 1px #ffffff29;
    text-shadow: 0 1px 2px #0000004d }
  .button.main:hover { filter: brightness(1.08) }
  .button:active { filter: brightness(.92) }`
