/*
 * Lays out the drawing session: mode tabs, the source picture beside the result, the prompt and
 * the buttons. The state and the requests live in `useAiPortrait`; the panel passes its options
 * there and draws what comes back. A press calls `generate` or `deleteAndRetry`, `isBusy` then
 * turns the result into a spinner and locks the buttons, and at the end either `resultUrl` or
 * `errorText` changes what is shown.
 */
import { ImagePlus, MessageCircle, MessagesSquare } from 'lucide-react'
import { type ReactNode, useId, useMemo } from 'react'
import { PORTRAIT_MODES } from '../../game/portraitModes'
import { AlertBox } from '../../kit/AlertBox'
import { Button, SecondaryButton } from '../../kit/ComponentKit'
import { Spinner } from '../../kit/Spinner'
import { Tabs } from '../../kit/Tabs'
import { COMMUNITY_CHAT_INVITE_URL, COMMUNITY_FORUM_URL } from '../../state/communityLinks'
import { ExternalLinkChip } from './ExternalLinkChip'
import { type AiPortraitOptions, useAiPortrait } from './useAiPortrait'

const MODE_TABS = PORTRAIT_MODES.map(({ key, label }) => ({ key, label }))

interface AiPortraitPanelProps extends AiPortraitOptions {
  onClose: () => void
}

/** Draws the cover of a game anew, as the player describes it. */
export function AiPortraitPanel({ onClose, ...options }: AiPortraitPanelProps) {
  const portrait = useAiPortrait(options)
  const { mode, prompt, errorText, resultUrl, isBusy, isAllowed } = portrait
  // The `!` holds because modes are chosen from `MODE_TABS`, built from the same list; the hook's
  // initial mode `edit` must stay in `PORTRAIT_MODES` as well, or this destructuring throws.
  const { sourceLabel, placeholder } = PORTRAIT_MODES.find(({ key }) => key === mode)!
  const promptId = useId()

  // Has to stay below the hooks, which must run in the same order on every render. An address of
  // spaces only counts as missing, as in `useAiPortrait`, which trims it to an empty string and
  // then requests nothing.
  if (!options.asset.url?.trim())
    return (
      <div className="flex h-full flex-col items-center justify-center gap-4">
        <p>This asset has no image URL.</p>
        <SecondaryButton className="max-w-40" onClick={onClose}>
          Close
        </SecondaryButton>
      </div>
    )
  // `isAllowed` has three states: while it is null the buttons are disabled without a notice, and
  // only `false` brings the notice. The main button says "Tweak" once there is a result, and from
  // the start when `useSourceImageOnly` is set; with neither it says "Generate".
  return (
    <div className="mx-auto flex h-full max-w-5xl flex-col gap-4 p-6">
      <Tabs tabs={MODE_TABS} activeTab={mode} onTabChange={portrait.modeChoose} tabsStripOnly />
      {isAllowed === false && <AlertBox type="warning" title={<BetaNotice />} />}
      <div className="grid min-h-72 flex-1 grid-cols-1 gap-4 sm:grid-cols-2">
        <PicturePane label={sourceLabel}>
          <img src={options.asset.url} alt="" className="h-full w-full object-contain" />
        </PicturePane>
        <PicturePane label="Result">
          <Result url={resultUrl} isBusy={isBusy} />
        </PicturePane>
      </div>
      {errorText && <AlertBox type="error" title={errorText} />}
      <div>
        <label htmlFor={promptId} className="kit-field-label">
          Prompt
        </label>
        <textarea
          id={promptId}
          rows={3}
          className="kit-input mt-1.5 h-auto resize-none py-2.5 font-sans"
          value={prompt}
          placeholder={placeholder}
          onChange={({ target }) => portrait.setPrompt(target.value)}
        />
      </div>
      <div className="flex justify-end gap-3 [&>button]:h-(--control-height) [&>button]:min-h-0 [&>button]:w-auto [&>button]:min-w-36 [&>button]:text-sm">
        {resultUrl && (
          <SecondaryButton disabled={isBusy || !isAllowed} onClick={portrait.deleteAndRetry}>
            {isBusy ? 'Retrying…' : 'Delete & Retry'}
          </SecondaryButton>
        )}
        <Button disabled={isBusy || !prompt.trim() || !isAllowed} onClick={portrait.generate}>
          {isBusy ? 'Generating…' : resultUrl || options.useSourceImageOnly ? 'Tweak' : 'Generate'}
        </Button>
      </div>
    </div>
  )
}

/**
 * The inner box is positioned absolutely, so a large picture adds nothing to the pane's height; it
 * is fitted into the space that the grid gives.
 */
const PicturePane = ({ label, children }: { label: string; children: ReactNode }) => (
  <figure className="flex min-h-0 flex-col gap-1.5">
    <figcaption className="kit-field-label">{label}</figcaption>
    <div className="relative min-h-0 flex-1 overflow-hidden rounded-card border border-line bg-deep p-3">
      <div className="absolute inset-3 flex flex-col items-center justify-center gap-3 text-center text-hint">
        {children}
      </div>
    </div>
  </figure>
)

/**
 * The time stamp makes an address the cache has not seen: `a.png` becomes `a.png?v=…`, and
 * `a.png?x=1` becomes `a.png?x=1&v=…`. It is memoized by `url`, because a new stamp on each render
 * would load the picture again with every letter typed in the prompt.
 */
function Result({ url, isBusy }: { url: string | null; isBusy: boolean }) {
  // The service may give the new cover the URL of the old one, which the browser has in its cache.
  const freshUrl = useMemo(() => url && `${url}${url.includes('?') ? '&' : '?'}v=${Date.now()}`, [url])
  // Comes before the picture, so that an earlier result is hidden while the next one is made.
  if (isBusy) return <Spinner />
  if (freshUrl) return <img src={freshUrl} alt="" className="h-full w-full object-contain" />
  return (
    <>
      <ImagePlus size={40} strokeWidth={1.5} aria-hidden />
      Enter a prompt and generate
    </>
  )
}

function BetaNotice() {
  // An unset address leaves a falsy entry, which `filter` drops. With only the chat set,
  // `links[0]` is therefore the chat, and the "or" appears only when there are two.
  const links = [
    COMMUNITY_FORUM_URL && (
      <ExternalLinkChip key="forums" href={COMMUNITY_FORUM_URL} icon={<MessagesSquare size={13} aria-hidden />}>
        Forums
      </ExternalLinkChip>
    ),
    COMMUNITY_CHAT_INVITE_URL && (
      <ExternalLinkChip key="chat" href={COMMUNITY_CHAT_INVITE_URL} icon={<MessageCircle size={13} aria-hidden />}>
        Discord
      </ExternalLinkChip>
    ),
  ].filter(Boolean)
  if (links.length === 0) return 'AI generation is in limited beta.'
  return (
    <>
      AI generation is in limited beta. Click here to request access {links[0]} {links[1] && <>or {links[1]}</>}
    </>
  )
}
