// Records the map of a running game: a picture of every room that the player walks into, beside the one he came from.
// The map is stored at the service as a draft, and goes on from there when the game is played again.
import pLimit from 'p-limit'
import { createStore } from 'zustand/vanilla'
import type { SystemCodeType } from '../../../common/enumerations'
import type { DynamicBezelMap, Id } from '../../../common/records'
import { serviceAnswerOrThrow } from '../../../common/serviceAnswer'
import { accountGuard } from '../../state/account/accountStores'
import { downloadOffer } from '../../state/files/downloadOffer'
import { answerWithin } from '../../state/loader/answerWithin'
import { ipcErrorMessage } from '../../state/loader/channelErrors'
import type { Corvane } from '../../webEmulator/runtime/Corvane'
import { type Size, screenSizeForSystem } from '../../webEmulator/session/screenGeometry'
import { type AutomapImages, automapImages } from './automapImages'
import {
  type AutomapPosition,
  type AutomapRoom,
  automapBounds,
  automapExitDirection,
  automapPlaceRoom,
} from './automapRooms'

export interface AutomapGame {
  gameId: Id
  systemCode: SystemCodeType
  /** What the service keeps the draft under, beside the game. */
  regionKey: string
  label: string
  /** The part of the console's picture that shows the room. */
  cell: Size
}

/** Where the player is. */
export interface AutomapPlace extends AutomapPosition {
  roomId: number
}

export interface AutomapState {
  recording: boolean
  rooms: readonly AutomapRoom[]
  /** Until the stored map is there, nothing is recorded. */
  loading: boolean
  saving: boolean
  error: string | null
  /** The stored map could not be loaded. A save would replace it, so there is none. */
  isSaveLocked: boolean
}

export type AutomapEmulator = Pick<Corvane, 'screenshot' | 'getStatus'>

/** A game shows the number of the next room before its picture. */
const SETTLE_MS = 320
/** A screenshot is taken a few frames after it is asked for, and the memory is read every 100 ms. */
const PICTURE_TAKEN_MS = 150
const SAVE_PAUSE_MS = 1500

/**
 * Saves and loads of all recorders, one after the other: a save must not overtake an earlier one, and a game that is
 * started again must not load its map before the last save has arrived.
 */
const serviceTurn = pLimit(1)

export class AutomapRecorder {
  readonly store = createStore<AutomapState>(() => ({
    recording: false,
    rooms: [],
    loading: true,
    saving: false,
    error: null,
    isSaveLocked: false,
  }))
  private readonly isAccountSame = accountGuard()
  private place: AutomapPlace | null = null
  private roomSince = 0
  /** Where the player was last seen in each room: on leaving it, its exit. */
  private readonly positions = new Map<number, AutomapPosition>()
  /** The last room of the map that the player was in. */
  private anchor: AutomapRoom | null = null
  private captures = Promise.resolve()
  private settleTimer: ReturnType<typeof setTimeout> | undefined
  private saveTimer: ReturnType<typeof setTimeout> | undefined
  /** The rooms that the service has. */
  private roomsStored: readonly AutomapRoom[] = []
  private saveWaiting: Promise<DynamicBezelMap | null> | null = null
  private saveError: string | null = null
  /** A save without an answer can still arrive at the service, even after newer ones. */
  private hasLateSave = false
  private hasEnded = false

  constructor(
    private readonly emulator: AutomapEmulator,
    readonly game: AutomapGame,
    private readonly images: AutomapImages = automapImages,
  ) {
    void this.load()
  }

  /** Null while the game's memory tells no place. */
  follow(place: AutomapPlace | null) {
    const hasChanged = place?.roomId !== this.place?.roomId
    if (place) this.positions.set(place.roomId, { x: place.x, y: place.y })
    this.place = place
    if (!hasChanged) return
    this.roomSince = performance.now()
    this.settle()
  }

  toggleRecording = () => {
    this.set({ recording: !this.state.recording, error: null })
    this.settle()
  }

  clearRooms = () => {
    this.roomsReplace([])
    this.set({ error: null })
  }

  /** Never throws. Resolves with null when the map is not stored. */
  saveDraft = async ({ isQuiet = false } = {}): Promise<DynamicBezelMap | null> => {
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

  downloadPng = async () => {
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
    clearTimeout(this.settleTimer)
    clearTimeout(this.saveTimer)
    for (const { imageUrl } of this.state.rooms) URL.revokeObjectURL(imageUrl)
  }

  private get state() {
    return this.store.getState()
  }
  private set(changes: Partial<AutomapState>) {
    this.store.setState(changes)
  }
  private get fileName() {
    return `${this.game.regionKey || 'automap'}.png`
  }

  /** For rooms that the service has, or that it shall not get. */
  private roomsReplace(rooms: readonly AutomapRoom[]) {
    for (const { imageUrl } of this.state.rooms) URL.revokeObjectURL(imageUrl)
    this.anchor = null
    this.roomsStored = rooms
    this.set({ rooms })
  }

  private async load() {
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
    this.settle()
  }

  /** Takes a picture of the room as soon as the player has been in it for a moment. */
  private settle() {
    clearTimeout(this.settleTimer)
    const { recording, loading } = this.state
    const roomId = this.place?.roomId
    if (this.hasEnded || !recording || loading || roomId === undefined || roomId === this.anchor?.roomId) return
    this.settleTimer = setTimeout(() => {
      // A halted core takes no screenshots.
      if (this.emulator.getStatus() === 'paused') return this.settle()
      this.captures = this.captures
        .then(() => this.capture(roomId))
        .catch((error) => {
          if (!this.hasEnded) this.set({ error: ipcErrorMessage(error, 'Automap capture failed') })
        })
    }, SETTLE_MS)
  }

  private async capture(roomId: number) {
    const { rooms, recording } = this.state
    const { place, anchor } = this
    // The player can have gone on while the picture of the room before was made.
    if (this.hasEnded || !recording || place?.roomId !== roomId) return
    const known = rooms.find((room) => room.roomId === roomId)
    if (known) {
      this.anchor = known
      return
    }
    const entry = { x: place.x, y: place.y }
    const exit = (anchor && this.positions.get(anchor.roomId)) ?? null
    const { cell, systemCode } = this.game
    const askedAt = performance.now()
    const screenshot = await this.emulator.screenshot()
    if (this.place?.roomId !== roomId && this.roomSince - askedAt < PICTURE_TAKEN_MS) return
    const image = await this.images.crop(screenshot, screenSizeForSystem(systemCode), cell)
    // The map was cleared meanwhile.
    if (this.hasEnded || this.state.rooms !== rooms) return
    const direction = exit ? automapExitDirection(exit, entry, cell) : 'teleport'
    this.anchor = {
      roomId,
      image,
      imageUrl: URL.createObjectURL(image),
      ...automapPlaceRoom(rooms, anchor, direction),
      fromRoomId: anchor?.roomId ?? null,
      direction,
      exit,
      entry,
    }
    this.set({ rooms: [...rooms, this.anchor] })
    clearTimeout(this.saveTimer)
    this.saveTimer = setTimeout(() => void this.saveDraft({ isQuiet: true }), SAVE_PAUSE_MS)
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
