/*
 * Offers game backgrounds as profile banners and saves the chosen one. Both endpoints build the
 * list with `bannerAssets`, so a choice is valid only while its game is in the unsearched list.
 */
import type { BannerAsset } from '../../common/records'
import { endpoint, type ServiceCall } from '../http/endpoint'
import { notFound } from '../http/Refusal'
import { searchTextCreate } from './titles'
import { IN_LIBRARY } from './userGames'

/** Backgrounds of the player's own games; those of PC games are too different in size. */
function bannerAssets({ store, account, addresses }: ServiceCall, search = ''): BannerAsset[] {
  // `IN_LIBRARY` is written for the alias `r`, which is the game here, so it is moved to `u`.
  // Adult games are left out only when `nsfwEnabled` is exactly false, not when it is unset.
  return store
    .select(
      'game',
      `userGame u JOIN game r ON r.id = u.gameId
       WHERE u.accountId = ? AND u.systemCode <> 'PC' AND instr(r.searchText, ?)
         AND ${IN_LIBRARY.replaceAll('r.', 'u.')} ${account.nsfwEnabled === false ? 'AND NOT r.isAdult' : ''}
       ORDER BY r.titleSort, r.id`,
      account.id,
      searchTextCreate(search),
    )
    .map((game) => {
      const url = addresses.media(`/media/background/${game.id}.svg`)
      return { id: `banner-${game.id}`, url, urlThumb: url, gameTitle: game.title, width: 1920, height: 1080 }
    })
}

export const bannerEndpoints = [
  endpoint('GET /account/profile/banner-assets', (call) => bannerAssets(call, call.query.text('q'))),

  endpoint('PATCH /account/profile/banner', (call) => {
    const asset = bannerAssets(call).find((candidate) => candidate.id === call.body.text('assetId'))
    if (!asset) throw notFound('Picture')
    // Only the path is stored, without the host; the answer still carries the full address.
    const banner = new URL(asset.url).pathname
    call.store.change('account', call.account, { banner })
    return { banner: asset.url }
  }),
]
