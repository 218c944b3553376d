import { act, render, screen, waitFor, within } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { GameAssetUpload, GameMatches } from '../../../../common/channel'
import type { AssetPreview, Game, GameAsset } from '../../../../common/records'
import { GamepadProvider } from '../../../input/GamepadProvider'
import { AppToastHost } from '../../../kit/AppToasts'
import { answerLater } from '../../../testing/answerLater'
import { type IpcAnswers, ipcStandIn } from '../../../testing/ipcStandIn'
import { AssetTile, assetTileName } from './AssetTile'
import { catalogAssetsOrder, MediaAssetsTab } from './MediaAssetsTab'
import { igdbPreviewItems, launchBoxPreviewItems, sourceItemToAsset } from './sourceAssetItems'
import { UPLOAD_MAX_BYTES } from './useUploadQueue'

/**
 * The id also makes up the address and the file name; `fields` comes last and overrides any of
 * them.
 */
const asset = (id: string, fields: Partial<GameAsset> = {}) =>
  ({ id, type: 'LOGO', url: `https://media/${id}.png`, fileOrg: id, ...fields }) as GameAsset
/**
 * Linked to IGDB through `idIgdb`. Tests of the link search set that to null.
 */
const game = { id: 'game', title: 'Castle', systemCode: 'NES', idIgdb: '1', assets: [asset('logo')] } as unknown as Game
const previewed = (sourceUrl: string, isNew = true) =>
  ({ assetType: 'ARTWORK', sourceUrl, thumbUrl: sourceUrl, isNew }) as AssetPreview

/**
 * `onSynced` resolves at once and changes nothing, so the `game` handed to the tab stays as it
 * was, even after a sync that succeeds.
 */
function sectionOpen(answers: IpcAnswers['apiVantor'] = {}, fields: Partial<Game> = {}) {
  const handlers = { onSynced: vi.fn(async () => undefined), onConfirmSyncComplete: vi.fn() }
  // Has to be in place before the render, since the components reach for `ipc` themselves.
  const core = ipcStandIn({ apiVantor: answers })
  const { unmount } = render(
    <GamepadProvider>
      <AppToastHost />
      <MediaAssetsTab game={{ ...game, ...fields }} {...handlers} />
    </GamepadProvider>,
  )
  return { core, unmount, ...handlers }
}

/**
 * Expects the tab to be there already, whereas `press` waits for its button to appear.
 */
const tab = async (name: string) => userEvent.click(screen.getByRole('tab', { name }))
const press = async (name: string | RegExp) => userEvent.click(await screen.findByRole('button', { name }))

// Runs after a failed test too, so fake timers cannot leak into the next one.
afterEach(() => void vi.useRealTimers())

beforeEach(() => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  URL.createObjectURL = () => 'blob:picture'
  URL.revokeObjectURL = vi.fn()
})

test('new pictures of another catalogue are taken over, and a refusal is no success', async () => {
  // Read anew by each call of `preview`. The sync of the videos turns it off further down, after
  // which the catalogue has nothing new to offer.
  let isNew = true
  const preview = () => ({
    total: 2,
    new: isNew ? 2 : 0,
    videos: [],
    cover: [],
    artworks: [],
    screenshots: [previewed('https://igdb/1', isNew), previewed('https://igdb/2', isNew)],
  })
  // An answer that arrives normally but carries an error status. It must count as a failure
  // although the call itself did not reject.
  const refusal = () => ({ statusCode: 403, message: 'No' })
  const { core, onSynced } = sectionOpen({
    gameMetadataIgdbAssetsPreview: preview,
    gameMetadataIgdbSyncImages: refusal,
  })
  await tab('IGDB')
  expect(await screen.findByText('2 asset(s), 2 new')).toBeTruthy()
  await press('Sync New Assets')
  await screen.findByText('Failed to sync IGDB assets.')
  // A refused sync has changed nothing, so the game must not be read again.
  expect(onSynced).not.toHaveBeenCalled()

  // Replaces the refusal while the tab stays open, so the second press is a true second try.
  core.answersAdd({
    apiVantor: {
      gameMetadataIgdbSyncImages: () => ({ message: 'One image.' }),
      gameIgdbMediaSyncScreenshots: () => ({ message: 'One screenshot.', count: 1 }),
      gameMetadataIgdbSyncVideos: () => {
        // Flipped only here, so `0 new` below shows that the preview was read again after this
        // call.
        isNew = false
        return { message: '' }
      },
    },
  })
  await press('Sync New Assets')
  // The messages of the steps are joined, and the empty one of the videos leaves no trace.
  expect(await screen.findByText('One image. One screenshot.')).toBeTruthy()
  expect(await screen.findByText('2 asset(s), 0 new')).toBeTruthy()
  expect(screen.getAllByText('Synced')).toHaveLength(2)
})

/** With a candidate chosen that is to be linked. */
async function igdbLinkOpen(answers: IpcAnswers['apiVantor']) {
  // The title doubles as the id. Record `7` is what the link must later be confirmed with.
  const match = (title: string, matchCatalog: string) => ({
    targetId: title,
    targetTitle: title,
    score: 90,
    targetData: { matchCatalog, catalogRecordId: '7' },
  })
  // Every step of the link has an answer here except the screenshots, which each test supplies.
  // `answers` is spread last and can replace any step.
  const section = sectionOpen(
    {
      // Two candidates, of which only the one from the `igdb` catalogue may be listed; `Own` is
      // checked to be absent.
      gameIgdbMediaMatchesGet: () =>
        ({ results: [{ matches: [match('Castle', 'igdb'), match('Own', 'vantor')] }] }) as unknown as GameMatches,
      gameIgdbMediaConfirmLink: () => ({ link: { message: 'Linked' } }),
      gameIgdbMediaSyncFirstVideo: () => ({ count: 1 }),
      gameIgdbMediaSyncMetadata: () => ({ developersSynced: 1, publishersSynced: 0, message: '' }),
      ...answers,
    },
    { idIgdb: null },
  )
  await tab('IGDB')
  await press('Search')
  await press(/^Castle/)
  expect(screen.queryByText('Own')).toBeNull()
  return section
}
/**
 * 3 is the count of the screenshots and 1 that of the videos. Only developers are named, because
 * `publishersSynced` is 0.
 */
const LINKED = '3 screenshot(s) and 1 trailer(s) synced from IGDB. IGDB metadata synced: developers.'

test('a link to IGDB fetches pictures and makers, step by step, and can be tried again', async () => {
  const { core, onConfirmSyncComplete } = await igdbLinkOpen({
    gameIgdbMediaSyncScreenshots: () => ({ statusCode: 500, message: 'Out of order' }),
  })
  await press('Confirm match and sync media')
  await screen.findByText('Failed to link the game and sync IGDB media.')
  expect(onConfirmSyncComplete).not.toHaveBeenCalled()
  core.answersAdd({ apiVantor: { gameIgdbMediaSyncScreenshots: () => ({ message: '', count: 3 }) } })
  await press('Confirm match and sync media')
  await screen.findByText(LINKED)
  await waitFor(() => expect(onConfirmSyncComplete).toHaveBeenCalledOnce())
  // Two equal calls: the second try starts again from the link itself, not from the step that
  // failed.
  expect(core.callsOf('apiVantor', 'gameIgdbMediaConfirmLink')).toEqual(Array(2).fill(['game', 'IGDB', '7']))
})

test('a link that takes too long is told, and does not close what the player has gone on to', async () => {
  // Holds the screenshots step open until the test resolves it.
  const late = answerLater<{ message: string; count: number }>()
  const { onConfirmSyncComplete } = await igdbLinkOpen({ gameIgdbMediaSyncScreenshots: late.answer })
  // Faked only now, so the search before it ran on real time. `shouldAdvanceTime` keeps the fake
  // clock moving, as the waiting inside the testing library needs timers that fire.
  vi.useFakeTimers({ toFake: ['setTimeout'], shouldAdvanceTime: true })
  await press('Confirm match and sync media')
  // A minute is past the limit for waiting: the failure is told while the work itself goes on.
  await act(() => vi.advanceTimersByTimeAsync(60_000))
  expect(screen.getByText('Failed to link the game and sync IGDB media.')).toBeTruthy()
  await act(async () => late.resolve({ message: '', count: 3 }))
  await screen.findByText(LINKED)
  // The late success is shown, but the player has already been told of a failure and may be busy
  // with something else.
  expect(onConfirmSyncComplete).not.toHaveBeenCalled()
})

test('a link does not close the dialog of the next game', async () => {
  const late = answerLater<{ message: string; count: number }>()
  const { onSynced, onConfirmSyncComplete, unmount } = await igdbLinkOpen({ gameIgdbMediaSyncScreenshots: late.answer })
  await press('Confirm match and sync media')
  // Stands for the player who moves on while the link is still under way.
  unmount()
  await act(async () => late.resolve({ message: '', count: 3 }))
  // The records are read again even though the tab is gone.
  await waitFor(() => expect(onSynced).toHaveBeenCalled())
  // Lets outstanding promise callbacks run first; without it the check below could pass merely
  // because it came too early.
  await act(async () => undefined)
  expect(onConfirmSyncComplete).not.toHaveBeenCalled()
})

test('of seven pictures three are sent at once, none that is too large, and one batch only', async () => {
  // One resolver for each upload under way, oldest first.
  const waiting: ((asset: GameAsset) => void)[] = []
  const { core, onSynced } = sectionOpen({
    gameAssetUserImageUpload: () => new Promise<GameAsset>((resolve) => waiting.push(resolve)),
  })
  await press(/Upload image assets/)
  const picture = (name: string, size = 1, type = 'image/png') => {
    const file = new File(['x'], name, { type })
    // Overrides the size that the file reports, so no test has to build megabytes of data.
    Object.defineProperty(file, 'size', { value: size })
    return file
  }
  const files = [1, 2, 3, 4, 5].map((number) => picture(`${number}.png`))
  // Both are accepted: a size exactly at the limit, and a file without a MIME type whose ending is
  // known, whatever its case.
  files.push(picture('full.png', UPLOAD_MAX_BYTES), picture('OLD.JPG', 1, ''))
  // Both are refused, one for a single byte too many and one for its type.
  files.push(picture('large.png', UPLOAD_MAX_BYTES + 1), picture('notes.txt', 1, 'text/plain'))
  // Without `applyAccept: false` the library would drop the text file before the queue could
  // refuse it.
  await userEvent.upload(screen.getByLabelText('Images'), files, { applyAccept: false })
  expect(screen.getByText('9 images selected')).toBeTruthy()
  const card = (name: string) => within(screen.getByRole('article', { name }))
  expect(card('large.png').getByText(/exceeds 5MB/)).toBeTruthy()
  expect(card('notes.txt').getByText(/Unsupported image type/)).toBeTruthy()
  expect(card('notes.txt').getByRole('progressbar', { name: 'Upload of notes.txt' })).toBeTruthy()
  // The spaces around the label check that it is sent trimmed.
  await userEvent.type(card('1.png').getByLabelText('Label'), ' Mine ')

  // Nine files less the two refused.
  await press('Upload 7 Assets')
  const sent = () => core.callsOf('apiVantor', 'gameAssetUserImageUpload')
  await waitFor(() => expect(sent()).toHaveLength(3))
  // Nobody touched type or region on this card, so these two are the defaults of the queue.
  expect((sent()[0] as [string, GameAssetUpload])[1]).toMatchObject({
    fileName: '1.png',
    type: 'SCREENSHOT_GAMEPLAY',
    region: 'US',
    label: 'Mine',
  })
  for (let count = 1; count <= 7; count++) {
    await waitFor(() => expect(waiting.length).toBeGreaterThan(0))
    // At this point `count - 1` uploads have been finished, so no more than three may be open: in
    // the first round 3 sent less 1 gives 2.
    expect(sent().length - count).toBeLessThan(3)
    await act(async () => waiting.shift()!(asset('new')))
  }
  expect(await screen.findByText('7 assets uploaded for admin review.')).toBeTruthy()
  expect(onSynced).toHaveBeenCalledOnce()
  // The queue is closed after its batch, so nothing more can be added to it.
  expect(screen.getByRole<HTMLButtonElement>('button', { name: 'Choose Images' }).disabled).toBe(true)
})

test('work that takes longer than the player waits is told when it is done', async () => {
  vi.useFakeTimers({ shouldAdvanceTime: true })
  const created = answerLater<{ numCreated: number }>()
  sectionOpen(
    {
      gameMetadataLaunchBoxAssetsPreview: () => ({ total: 1, new: 1, assets: [previewed('https://box/1')] }),
      gameMetadataLaunchBoxAssetsCreate: created.answer as never,
    },
    { idLaunchBox: 7 } as never,
  )
  await tab('LaunchBox')
  await press('Sync New Assets')
  // Past the limit for waiting, while the call is still open.
  await act(() => vi.advanceTimersByTimeAsync(61_000))
  expect(await screen.findByText('Failed to sync LaunchBox assets.')).toBeTruthy()
  await act(async () => created.resolve({ numCreated: 14 }))
  expect(await screen.findByText('14 LaunchBox asset(s) created, 0 skipped.')).toBeTruthy()
  // The late success takes the place of the failure and does not stand beside it.
  expect(screen.queryByText('Failed to sync LaunchBox assets.')).toBeNull()
  vi.useRealTimers()
})

test('assets stand in order, each once, and are named by what is no address', () => {
  const trailer = asset('trailer', { type: 'VIDEO_TRAILER' })
  const shot = asset('shot', { type: 'SCREENSHOT_GAMEPLAY' })
  // `shot` is in both lists and must come out once.
  const shown = { assets: [asset('logo'), asset('art', { type: 'ARTWORK' }), shot], filteredAssets: [shot, trailer] }
  // The trailer ranks first and the screenshot second; the other two share a rank and follow by
  // type, `ARTWORK` before `LOGO`.
  expect(catalogAssetsOrder(shown as unknown as Game).map(({ id }) => id)).toEqual(['trailer', 'shot', 'art', 'logo'])
  // File name and game title are both addresses, one of them in capitals, so only the type is left
  // as a name.
  expect(assetTileName(asset('HTTPS://a/b', { gameTitle: 'http://a' }))).toBe('LOGO')
  expect(assetTileName(asset('a.png'), 'Label')).toBe('Label')
  render(<AssetTile asset={asset('a.png', { width: 4, height: 3, sourceType: 'USER' })} />)
  expect(screen.getByText('USER · 4x3')).toBeTruthy()
})

test('what another catalogue offers becomes an asset with a key of its own', () => {
  // Two entries with the same file name, whose keys can differ only by their position.
  const boxes = [1, 2].map(() => ({
    ...previewed('https://box/1'),
    imageFileName: 'a.png',
    imageTypeName: 'Box',
    regionName: 'Europe',
  }))
  const items = launchBoxPreviewItems({ assets: boxes })
  expect(items.map(({ key }) => key)).toEqual(['launchbox-a.png-0', 'launchbox-a.png-1'])
  expect(sourceItemToAsset(items[0]!, game)).toMatchObject({
    id: items[0]!.key,
    type: 'ARTWORK',
    fileOrg: 'Box · Europe',
  })
  // The other catalogue's word `video` has to become the app's own `VIDEO_TRAILER`.
  const film = { ...previewed('https://site/watch'), assetType: 'video' }
  const [video] = igdbPreviewItems({ videos: [film] })
  expect(sourceItemToAsset(video!, game)).toMatchObject({ type: 'VIDEO_TRAILER', url: 'https://site/watch' })
  expect(igdbPreviewItems(null)).toEqual([])
})
