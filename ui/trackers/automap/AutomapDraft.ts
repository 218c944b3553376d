// Keeps the map that a player records at the service, as a draft. It goes on from there when the game is played again.
import pLimit from 'p-limit'
import type { StoreApi } from 'zustand'
import type { SystemCodeType } from '../../../common/enumerations'
import type { DynamicBezelMap, Id } from '../../../common/records'
import { serviceAnswerOrThrow } from '../../../common/serviceAnswer'
import { accountGuard } from '../../state/account/accountStores'
import { downloadOffer } from '../../state/files/downloadOffer'
import { answerWithin } from '../../state/loader/answerWithin'
import { ipcErrorMessage } from '../../state/loader/channelErrors'
import type { Size } from '../../webEmulator/session/screenGeometry'
import type { AutomapImages } from './automapImages'
import { type AutomapRoom, automapBounds } from './automapRooms'

export interface AutomapGame {
  gameId: Id
  systemCode: SystemCodeType
  /** What the service keeps the draft under, beside the game. */
  regionKey: string
  label: string
  /** The part of the console's picture that shows the room. */
  cell: Size
}

export interface AutomapDraftState {
  rooms: readonly AutomapRoom[]
  /** Until the stored map is there, nothing is recorded. */
  loading: boolean
  saving: boolean
  error: string | null
  /** The stored map could not be loaded. A save would replace it, so there is none. */
  isSaveLocked: boolean
}

export const AUTOMAP_DRAFT_INITIAL: AutomapDraftState = {
  rooms: [],
  loading: true,
  saving: false,
  error: null,
  isSaveLocked: false,
}

const SAVE_PAUSE_MS = 1500

/**
 * Saves and loads of all drafts, one after the other: a save must not overtake an earlier one, and a game that is
 * started again must not load its map before the last save has arrived.
 */
const serviceTurn = pLimit(1)

export class AutomapDraft {
  private readonly isAccountSame = accountGuard()
  private saveTimer: ReturnType<typeof setTimeout> | undefined
  /** The rooms that the service has. */
  private roomsStored: readonly AutomapRoom[] = []
  private saveWaiting: Promise<DynamicBezelMap | null> | null = null
  private saveError: string | null = null
  /** A save without an answer can still arrive at the service, even after newer ones. */
  private hasLateSave = false
  private hasEnded = false

  constructor(
    private readonly game: AutomapGame,
    private readonly images: AutomapImages,
    private readonly store: Pick<StoreApi<AutomapDraftState>, 'getState' | 'setState'>,
  ) {}

  /** Never throws. */
  async load() {
    const { gameId, regionKey } = this.game
    try {
      const draft = await serviceTurn(() =>
        answerWithin(ipc.apiVantor.dynamicBezelMapAutomapGet({ gameId, regionKey })),
      )
      const rooms = await this.images.roomsCut(serviceAnswerOrThrow(draft))
      if (rooms.length) this.roomsReplace(rooms)
      if (this.hasEnded) this.end()
    } catch (error) {
      this.set({ isSaveLocked: true, error: ipcErrorMessage(error, 'Could not load automap draft') })
    }
    this.set({ loading: false })
  }

  /** Adds a room, and stores the map once no other one has followed for a moment. */
  roomAdd(room: AutomapRoom) {
    this.set({ rooms: [...this.state.rooms, room] })
    clearTimeout(this.saveTimer)
    this.saveTimer = setTimeout(() => void this.saveDraft({ isQuiet: true }), SAVE_PAUSE_MS)
  }

  /** For rooms that the service has, or that it shall not get. */
  roomsReplace(rooms: readonly AutomapRoom[]) {
    for (const { imageUrl } of this.state.rooms) URL.revokeObjectURL(imageUrl)
    this.roomsStored = rooms
    this.set({ rooms })
  }

  /** Never throws. Resolves with null when the map is not stored. */
  async saveDraft({ isQuiet = false } = {}): Promise<DynamicBezelMap | null> {
    clearTimeout(this.saveTimer)
    const { rooms, loading, isSaveLocked } = this.state
    if (!rooms.length || loading || isSaveLocked) return null
    if (!isQuiet) {
      // The player wants it sent, whatever the service has.
      this.roomsStored = []
      this.set({ error: null })
    }
    try {
      // One save waits at most, and it takes the rooms as they are when its turn comes.
      this.saveWaiting ??= serviceTurn(() => {
        this.saveWaiting = null
        return this.send()
      })
      return await this.saveWaiting
    } catch (error) {
      this.hasLateSave = true
      const message = ipcErrorMessage(error, 'Could not save automap draft')
      this.saveError = isQuiet ? `${message} — Save draft or PNG to keep this session` : message
      this.set({ error: this.saveError })
      if (!isQuiet) await this.downloadPng()
      return null
    }
  }

  async downloadPng() {
    const { rooms } = this.state
    if (!rooms.length) return
    try {
      const { image } = await this.images.stitch(rooms, this.game.cell)
      downloadOffer(this.fileName, image)
    } catch (error) {
      // The reason why a save has failed stays readable.
      if (this.state.error === null) this.set({ error: ipcErrorMessage(error) })
    }
  }

  /** Whether there are rooms that the service shall get and does not have. */
  get hasUnsaved() {
    const { rooms, isSaveLocked } = this.state
    return rooms.length > 0 && rooms !== this.roomsStored && !isSaveLocked
  }

  /** Stores what is not stored yet. For the end of the game and of the program. */
  async flush() {
    clearTimeout(this.saveTimer)
    if (this.hasLateSave) this.roomsStored = []
    this.hasLateSave = false
    if (this.hasUnsaved) await this.saveDraft({ isQuiet: true })
  }

  /** Gives the pictures back. A save that has begun goes on. */
  end() {
    this.hasEnded = true
    clearTimeout(this.saveTimer)
    for (const { imageUrl } of this.state.rooms) URL.revokeObjectURL(imageUrl)
  }

  private get state() {
    return this.store.getState()
  }
  private set(changes: Partial<AutomapDraftState>) {
    this.store.setState(changes)
  }
  private get fileName() {
    return `${this.game.regionKey || 'automap'}.png`
  }

  private async send(): Promise<DynamicBezelMap | null> {
    const { rooms } = this.state
    if (!this.hasUnsaved) return null
    this.set({ saving: true })
    try {
      const { cell, ...game } = this.game
      const { minCol, minRow, gridCols, gridRows } = automapBounds(rooms)
      const { image, width, height } = await this.images.stitch(rooms, cell)
      const bytes = new Uint8Array(await image.arrayBuffer())
      // The map belongs to the player who recorded it.
      if (!this.isAccountSame()) return null
      const cells = rooms.map(({ col, row, roomId }) => ({
        col: col - minCol,
        row: row - minRow,
        specialLabel: String(roomId),
      }))
      const stored = await answerWithin(
        ipc.apiVantor.dynamicBezelMapAutomapSave({
          ...game,
          image: bytes,
          fileName: this.fileName,
          gridCols,
          gridRows,
          cellsJson: JSON.stringify(cells),
          cellWidth: cell.width,
          cellHeight: cell.height,
          sourceImageWidth: width,
          sourceImageHeight: height,
        }),
      )
      this.roomsStored = rooms
      if (this.state.error === this.saveError) this.set({ error: null })
      return stored
    } finally {
      this.set({ saving: false })
    }
  }
}
