// Notices about the player's saves, which the page shows as toasts. They are stored until the page closes them, because
// the player may be in a game, or the page may not be open yet.
import { AsyncResource } from 'node:async_hooks'
import type { SaveNotice } from '../../../common/channel/emulator'
import type { Id, Time } from '../../../common/records'
import type { AccountNames } from '../../api/AccountNames'
import type { BaseApi } from '../../api/BaseApi'
import type { FolderMove } from '../../files/folders/folderMove'
import { JsonFile } from '../../files/JsonFile'
import { loggerGet } from '../../system/LoggerApi'
import { placeRenewed } from './SaveBook'
import type { GameSlot, SavePlace } from './SavePlace'
import type { SaveSet } from './saveSet'

/** The copy of a save that was replaced, and can be put back. */
export interface SetAsideSave {
  place: SavePlace
  files: SaveSet
  savedAt?: Time
  /** How it was replaced, if that was because the player has put another one back. */
  exchange?: SaveExchange
}

export interface SaveExchange {
  /** The hash of the save that the player has put back. */
  hash: string
  /** How often he has exchanged these two. */
  count: number
  /** The notice that he has answered so. It is closed once the exchange is done; until then nothing is said of it. */
  noticeId: string
}

interface StoredNotice extends Pick<SaveNotice, 'id' | 'text' | 'canPutBack'> {
  account: string
  setAside?: SetAsideSave
}

/** For each player, and apart for those that can put a save back: no other notice may push these out. */
const LIST_MAX = 50

export class SaveNotices {
  private readonly notices: JsonFile<StoredNotice[]>
  /**
   * Sends the page the notices of the player who is signed in. Bound to no player's session: the uploads of one who has
   * signed out go on under his own, and the page is another's by then.
   */
  readonly changesTell = AsyncResource.bind(() => this.apiBase.eventSend('saveNotices', this.listGet()))

  constructor(
    path: string,
    private readonly apiBase: Pick<BaseApi, 'eventSend'>,
    private readonly accounts: AccountNames,
  ) {
    this.notices = new JsonFile(path, () => [])
  }

  /** The notices of the player who is signed in. */
  listGet(): SaveNotice[] {
    const own = this.notices.value.filter(({ account }) => this.accounts.isCurrent(account))
    const isDone = ({ setAside }: StoredNotice) => !own.some(({ id }) => id === setAside?.exchange?.noticeId)
    return own.filter(isDone).map(({ id, text, canPutBack, setAside }) => ({
      id,
      text,
      canPutBack,
      savedAt: setAside?.savedAt,
      exchangeCount: setAside?.exchange?.count ?? 0,
    }))
  }

  /** Notices of exchanges that are not done yet. At the start of the program, those were broken off. */
  brokenOffGet() {
    const ids = new Set(this.notices.value.map(({ id }) => id))
    return this.notices.value.flatMap(({ id, account, setAside }) =>
      setAside?.exchange && ids.has(setAside.exchange.noticeId)
        ? [{ id, account, place: setAside.place, exchange: setAside.exchange }]
        : [],
    )
  }

  /** Replaces a notice with the same id. */
  add(account: string, id: string, text: string, setAside?: SetAsideSave) {
    const canPutBack = Boolean(setAside)
    const others = this.notices.value.filter((notice) => notice.id !== id)
    const isAlike = (notice: StoredNotice) =>
      notice.canPutBack === canPutBack && this.accounts.areSame(notice.account, account)
    const alike = [...others.filter(isAlike), { id, text, canPutBack, account, setAside }]
    this.store([...others.filter((notice) => !isAlike(notice)), ...alike.slice(-LIST_MAX)])
  }

  /** Where saves were set aside, and where they go when the player puts them back, may have moved. */
  follow(move: FolderMove) {
    const follow = <Place extends { folder: string }>(place: Place): Place => ({
      ...place,
      folder: move(place.folder) ?? place.folder,
    })
    const isConcerned = ({ setAside }: StoredNotice) =>
      [setAside?.place, setAside?.files].some((place) => place && move(place.folder))
    if (!this.notices.value.some(isConcerned)) return
    this.store(
      this.notices.value.map(({ setAside, ...notice }) => ({
        ...notice,
        setAside: setAside && { ...setAside, place: follow(setAside.place), files: follow(setAside.files) },
      })),
    )
  }

  /** Of the saves that can be put back. */
  placesGet() {
    return this.notices.value.flatMap(({ account, setAside }) => (setAside ? { account, place: setAside.place } : []))
  }
  /** As in the book of saves. */
  filesRenew(files: ReadonlyMap<Id, GameSlot['userFile']>) {
    if (!this.placesGet().some(({ place }) => placeRenewed(place, files))) return
    this.store(
      this.notices.value.map(({ setAside, ...notice }) => ({
        ...notice,
        setAside: setAside && { ...setAside, place: placeRenewed(setAside.place, files) ?? setAside.place },
      })),
    )
  }

  close(id: string) {
    if (this.notices.value.some((notice) => notice.id === id))
      this.store(this.notices.value.filter((notice) => notice.id !== id))
  }

  setAsideGet(id: string): SetAsideSave | undefined {
    return this.notices.value.find((notice) => notice.id === id && this.accounts.isCurrent(notice.account))?.setAside
  }

  private store(notices: StoredNotice[]) {
    try {
      this.notices.set(notices)
    } catch (error) {
      loggerGet().warn(`[SaveSync] the notices cannot be stored: ${(error as Error).message}`)
    }
    this.changesTell()
  }
}
