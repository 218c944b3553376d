// The page that shows one video of the video site, for a frame in the UI. When the video has ended, the site's player would
// offer others; a veil with "Replay" lies over it instead.

// The function is sent as text, so it can use nothing from outside itself.
const videoPageScript = `function () {
  const [stage, player, replay] = ['stage', 'player', 'replay'].map((id) => document.getElementById(id))
  const post = (message) => player.contentWindow.postMessage(JSON.stringify(message), '*')
  const command = (func, ...args) => post({ event: 'command', func, args })
  const listening = setInterval(() => post({ event: 'listening' }), 250)
  addEventListener('message', ({ data, source }) => {
    let message
    try {
      message = typeof data === 'string' ? JSON.parse(data) : data
    } catch {
      return
    }
    if (!message || typeof message !== 'object') return
    // Commands of the UI's page are passed on to the player.
    if (message.event === 'command' && source !== player.contentWindow) return post(message)
    if (source !== player.contentWindow) return
    if (message.event === 'onReady' || message.event === 'initialDelivery') clearInterval(listening)
    const state = message.event === 'onStateChange' ? message.info
      : message.event === 'infoDelivery' ? message.info && message.info.playerState : undefined
    if (state === 0) replay.hidden = false
    if (state === 1) replay.hidden = true
  })
  replay.addEventListener('click', () => {
    replay.hidden = true
    command('seekTo', 0, true)
    command('playVideo')
  })
  // In full screen the player alone would hide the veil, so the whole stage goes full screen instead.
  document.addEventListener('fullscreenchange', async () => {
    if (document.fullscreenElement !== player) return
    await document.exitFullscreen()
    await stage.requestFullscreen()
  })
}`

/** Null when the id of the video is missing or not valid. */
export function videoPageCreate(query: URLSearchParams, embedUrl: string, ownOrigin: string): string | null {
  // A missing id becomes an empty string, which the pattern below refuses, so missing and
  // malformed ids end in the same null.
  const id = query.get('v') ?? ''
  // The id goes into the address and the HTML without escaping. Only letters, digits, "_" and "-"
  // pass, so it cannot end the attribute or add a path or parameter: "ab_1" is accepted, "a/b" is
  // not.
  if (!/^[\w-]+$/.test(id)) return null
  // Only the exact value "1" switches a flag on; "true" or a missing parameter gives "0".
  const flagOf = (name: string) => (query.get(name) === '1' ? '1' : '0')
  // With enablejsapi the player takes part in the exchange of messages on which the script relies
  // for commands and for noticing the end.
  const parameters = new URLSearchParams({
    enablejsapi: '1',
    autoplay: flagOf('autoplay'),
    mute: flagOf('mute'),
    rel: '0',
    iv_load_policy: '3',
    modestbranding: '1',
    disablekb: '1',
    origin: ownOrigin,
  })
  // URLSearchParams has percent-encoded quotes and angle brackets in the values, so the ampersands
  // between parameters are what remains to escape for the attribute. The browser turns "&amp;"
  // back into "&" when it reads src.
  const address = `${embedUrl}/embed/${id}?${parameters}`.replaceAll('&', '&amp;')
  // The script looks up stage, player and replay by id as soon as it runs, so these ids must stay
  // and the script must come after the elements. The rule for #replay[hidden] is needed because
  // display: flex would otherwise override the hidden attribute and show the veil from the start.
  return `<!doctype html>
<html lang="en">
<meta charset="utf-8">
<title>Video</title>
<style>
  html, body, #stage, iframe { width: 100%; height: 100%; margin: 0; border: 0; background: #000; overflow: hidden }
  #stage { position: relative }
  #replay {
    position: absolute; inset: 0; display: flex; flex-direction: column; align-items: center; justify-content: center;
    gap: 12px; border: 0; background: #000c; color: #fff; font: 600 16px system-ui, sans-serif; cursor: pointer;
  }
  #replay[hidden] { display: none }
</style>
<div id="stage">
  <iframe id="player" src="${address}" credentialless allowfullscreen
    allow="accelerometer; autoplay; clipboard-write; encrypted-media; gyroscope; picture-in-picture; fullscreen"
    sandbox="allow-scripts allow-same-origin allow-presentation"></iframe>
  <button id="replay" type="button" hidden>
    <svg width="48" height="48" viewBox="0 0 24 24" fill="currentColor" aria-hidden="true"><path d="M7 4v16l13-8z"/></svg>
    Replay
  </button>
</div>
<script>(${videoPageScript})()</script>
</html>
`
}
