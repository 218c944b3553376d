import { ExternalLink } from 'lucide-react'
import { type FormEvent, useState } from 'react'
import type { AlbumRequest } from '../../../common/channel/vantor/music'
import type { Id } from '../../../common/records'
import { serviceAnswerOrThrow } from '../../../common/serviceAnswer'
import { toastError, toastSuccess } from '../../kit/AppToasts'
import { Button, TextButton } from '../../kit/ComponentKit'
import { FieldLabel } from '../../kit/fields/FieldLabel'
import { Spinner } from '../../kit/Spinner'
import { useGameDetailsStore } from '../../state/gameDetails/GameDetailsStore'
import { answerWithin } from '../../state/loader/answerWithin'
import { keyedLoaderCreate } from '../../state/loader/keyedLoader'
import { useLoaded } from '../../state/loader/useLoaded'
import { uiLogAdd } from '../../state/log/uiLog'
import { AlbumPanel } from './AlbumPanel'
import { ALBUM_PAGE_EXAMPLE, isHttpUrl, SOUNDTRACK_SITE_NAME, soundtrackSearchUrl } from './soundtrackSite'

const requestLoader = keyedLoaderCreate('[GameAlbumRequest] Not loaded', async (gameId: Id) =>
  serviceAnswerOrThrow(await ipc.apiVantor.gameAlbumRequestGet(gameId)),
)

const badges: Record<AlbumRequest['status'], { text: string; tone: string }> = {
  PENDING: { text: 'Pending review', tone: 'pending' },
  FULFILLED: { text: 'Added', tone: 'good' },
  REJECTED: { text: 'Could not add', tone: 'bad' },
}

/** Asks the makers for the soundtrack of a game that has none yet. */
export function GameAlbumRequest({ onClose }: { onClose?: () => void }) {
  const game = useGameDetailsStore((state) => state.game)
  const { value: request, isLoading } = useLoaded(requestLoader, game?.id ?? null)
  return (
    <AlbumPanel title="Request soundtrack" subTitle={game?.title} onClose={onClose}>
      {isLoading && request === undefined ? (
        <Spinner isLate className="flex-1" />
      ) : (
        <RequestForm key={game?.id} gameId={game?.id} gameTitle={game?.title} request={request ?? null} />
      )}
    </AlbumPanel>
  )
}

interface RequestFormProps {
  gameId: Id | undefined
  gameTitle: string | undefined
  request: AlbumRequest | null
}

function RequestForm({ gameId, gameTitle, request }: RequestFormProps) {
  const [url, setUrl] = useState(request?.url ?? '')
  const [isSubmitting, setIsSubmitting] = useState(false)
  const badge = request && (badges[request.status] ?? badges.PENDING)

  const submit = async (event: FormEvent) => {
    event.preventDefault()
    if (!gameId || isSubmitting) return
    const address = url.trim()
    if (!address) return void toastError('Please enter an album page URL.')
    if (!isHttpUrl(address)) return void toastError('Please enter a valid http or https URL.')
    setIsSubmitting(true)
    try {
      const answer = await answerWithin(ipc.apiVantor.gameAlbumRequestCreate(gameId, { url: address }))
      requestLoader.valueSet(gameId, serviceAnswerOrThrow(answer))
      toastSuccess(request ? 'Soundtrack request updated.' : 'Soundtrack request submitted. Thanks!')
    } catch (error) {
      uiLogAdd('error', `[GameAlbumRequest] submit gameId=${gameId}\n${error instanceof Error ? error.message : error}`)
      toastError('Could not submit soundtrack request. Please try again.')
    } finally {
      setIsSubmitting(false)
    }
  }

  return (
    // `noValidate`, because the form shows error messages of its own instead of the browser's.
    <form className="album-request" noValidate onSubmit={submit}>
      <p className="text-bright">No soundtrack yet. Paste an album link and our scraper will grab it for you.</p>
      <p>
        For example, you can search{' '}
        <TextButton role="link" onClick={() => ipc.externalLinkOpen(soundtrackSearchUrl(gameTitle))}>
          {SOUNDTRACK_SITE_NAME} <ExternalLink size={12} className="inline" aria-hidden />
        </TextButton>{' '}
        for the OST, then paste the <strong className="text-bright">exact album page URL</strong> below.
      </p>
      {badge && (
        <p className="album-request-badge" data-tone={badge.tone}>
          {badge.text}
        </p>
      )}
      <div className="kit-field">
        <FieldLabel label="Album link" htmlFor="album-request-url" required />
        <input
          id="album-request-url"
          type="url"
          required
          className="kit-input"
          placeholder="Paste album page URL"
          autoComplete="off"
          disabled={isSubmitting}
          value={url}
          onChange={(event) => setUrl(event.target.value)}
        />
      </div>
      <p className="album-request-example">Example: {ALBUM_PAGE_EXAMPLE}</p>
      <Button type="submit" loading={isSubmitting} disabled={!gameId || !url.trim()}>
        {request ? 'Update request' : 'Submit request'}
      </Button>
    </form>
  )
}
