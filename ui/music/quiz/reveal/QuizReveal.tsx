import { memo, useLayoutEffect, useMemo, useRef, useState } from 'react'
import { TILES, tileOrderOf, tilesRevealed } from './tileOrder'
import './reveal.css'

interface QuizRevealProps {
  questionId: string
  screenshotUrl: string | null
  /** Plays in the place of the screenshot. */
  previewVideoUrl?: string | null
  elapsedMs: number
  timeLimitMs: number
  /** Shows the title once the whole picture can be seen. */
  showTitleOverlay?: boolean
  gameTitle?: string | null
  /** Inside a frame that has its own border. */
  embedded?: boolean
  /** As high as its parent, in place of 16 : 9. */
  fill?: boolean
}

/** The picture of a question's game, which shows tile by tile as the time runs. */
export function QuizReveal({
  questionId,
  screenshotUrl,
  previewVideoUrl = null,
  elapsedMs,
  timeLimitMs,
  showTitleOverlay = false,
  gameTitle = null,
  embedded = false,
  fill = false,
}: QuizRevealProps) {
  const revealed = tilesRevealed(elapsedMs, timeLimitMs)
  const title = gameTitle?.trim()
  return (
    <div className="quiz-reveal" data-embedded={embedded || undefined} data-fill={fill || undefined}>
      <RevealPicture
        key={`${questionId} ${previewVideoUrl}`}
        screenshotUrl={screenshotUrl}
        previewVideoUrl={previewVideoUrl}
      />
      <RevealMask key={questionId} questionId={questionId} revealed={revealed} />
      <div aria-live="polite">
        {showTitleOverlay && revealed >= TILES && title && <p className="quiz-reveal-title">{title}</p>}
      </div>
    </div>
  )
}

function RevealPicture({ screenshotUrl, previewVideoUrl }: Pick<QuizRevealProps, 'screenshotUrl' | 'previewVideoUrl'>) {
  const [hasVideoFailed, setHasVideoFailed] = useState(false)
  const [hasScreenshotFailed, setHasScreenshotFailed] = useState(false)
  if (previewVideoUrl && !hasVideoFailed)
    return (
      <video
        className="quiz-reveal-picture"
        src={previewVideoUrl}
        poster={screenshotUrl ?? undefined}
        muted
        autoPlay
        loop
        playsInline
        preload="auto"
        onError={() => setHasVideoFailed(true)}
        onTimeUpdate={({ currentTarget }) => {
          if (isStoredVideo(previewVideoUrl)) earlyLoop(currentTarget)
        }}
      />
    )
  if (screenshotUrl && !hasScreenshotFailed)
    return (
      <img
        className="quiz-reveal-picture"
        src={screenshotUrl}
        alt="Game screenshot"
        onError={() => setHasScreenshotFailed(true)}
      />
    )
  return <p className="quiz-reveal-missing">Screenshot unavailable</p>
}

const LOOP_SECONDS = 20
const LOOP_MARGIN_SECONDS = 0.08

/** Whether the film lies in the service's own file storage. Those are whole trailers, of which only the start plays. */
export function isStoredVideo(url: string, hosts = ipc.quizVideoHosts): boolean {
  const address = url.toLowerCase()
  const isElsewhere = ['youtube', 'youtu.be', '.m3u8'].some((part) => address.includes(part))
  return !isElsewhere && hosts.some((host) => address.includes(host))
}

function earlyLoop(video: HTMLVideoElement): void {
  const end = video.duration > 0 ? Math.min(LOOP_SECONDS, video.duration) : LOOP_SECONDS
  if (video.currentTime >= end - LOOP_MARGIN_SECONDS) video.currentTime = 0
}

/** Only the tiles that change are touched: a thousand of them are not rendered anew eight times a second. */
function RevealMask({ questionId, revealed }: { questionId: string; revealed: number }) {
  const ref = useRef<HTMLDivElement>(null)
  const order = useMemo(() => tileOrderOf(questionId), [questionId])
  const opened = useRef(0)
  useLayoutEffect(() => {
    const tiles = ref.current!.children
    // The whole picture fades in at once.
    if (revealed >= TILES) return
    for (; opened.current < revealed; opened.current++) tiles[order[opened.current]!]!.setAttribute('data-open', '')
    while (opened.current > revealed) tiles[order[--opened.current]!]!.removeAttribute('data-open')
  }, [order, revealed])
  return (
    <div className="quiz-mask" data-open={revealed >= TILES || undefined} aria-hidden>
      <Tiles ref={ref} />
    </div>
  )
}

const Tiles = memo(({ ref }: { ref: React.Ref<HTMLDivElement> }) => (
  <div ref={ref} className="quiz-tiles">
    {Array.from({ length: TILES }, (_, tile) => (
      // biome-ignore lint/suspicious/noArrayIndexKey: the tiles never move.
      <i key={tile} />
    ))}
  </div>
))
