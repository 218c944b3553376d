// Records the map of a running game: a picture of every room that the player walks into, beside the one he came from.
import { createStore } from 'zustand/vanilla'
import { ipcErrorMessage } from '../../state/loader/channelErrors'
import type { Corvane } from '../../webEmulator/runtime/Corvane'
import { screenSizeForSystem } from '../../webEmulator/session/screenGeometry'
import { AUTOMAP_DRAFT_INITIAL, AutomapDraft, type AutomapDraftState, type AutomapGame } from './AutomapDraft'
import { type AutomapImages, automapImages } from './automapImages'
import { type AutomapPosition, type AutomapRoom, automapExitDirection, automapPlaceRoom } from './automapRooms'

/** Where the player is. */
export interface AutomapPlace extends AutomapPosition {
  roomId: number
}

export interface AutomapState extends AutomapDraftState {
  recording: boolean
}

export type AutomapEmulator = Pick<Corvane, 'screenshot' | 'getStatus'>

/** A game shows the number of the next room before its picture. */
const SETTLE_MS = 320
/** A screenshot is taken a few frames after it is asked for, and the memory is read every 100 ms. */
const PICTURE_TAKEN_MS = 150

export class AutomapRecorder {
  readonly store = createStore<AutomapState>(() => ({ ...AUTOMAP_DRAFT_INITIAL, recording: false }))
  readonly draft: AutomapDraft
  private place: AutomapPlace | null = null
  private roomSince = 0
  /** Where the player was last seen in each room: on leaving it, its exit. */
  private readonly positions = new Map<number, AutomapPosition>()
  /** The last room of the map that the player was in. */
  private anchor: AutomapRoom | null = null
  private captures = Promise.resolve()
  private settleTimer: ReturnType<typeof setTimeout> | undefined
  private hasEnded = false

  constructor(
    private readonly emulator: AutomapEmulator,
    readonly game: AutomapGame,
    private readonly images: AutomapImages = automapImages,
  ) {
    this.draft = new AutomapDraft(game, images, this.store)
    void this.draft.load().then(() => this.settle())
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
    this.store.setState(({ recording }) => ({ recording: !recording, error: null }))
    this.settle()
  }

  clearRooms = () => {
    this.anchor = null
    this.draft.roomsReplace([])
    this.store.setState({ error: null })
  }

  /** Ends the recording and frees the memory of its pictures. A map that is being saved is still saved. */
  end() {
    this.hasEnded = true
    clearTimeout(this.settleTimer)
    this.draft.end()
  }

  /** Takes a picture of the room as soon as the player has been in it for a moment. */
  private settle() {
    clearTimeout(this.settleTimer)
    const { recording, loading } = this.store.getState()
    const roomId = this.place?.roomId
    if (this.hasEnded || !recording || loading || roomId === undefined || roomId === this.anchor?.roomId) return
    this.settleTimer = setTimeout(() => {
      // A halted core takes no screenshots.
      if (this.emulator.getStatus() === 'paused') return this.settle()
      this.captures = this.captures
        .then(() => this.capture(roomId))
        .catch((error) => {
          if (!this.hasEnded) this.store.setState({ error: ipcErrorMessage(error, 'Automap capture failed') })
        })
    }, SETTLE_MS)
  }

  private async capture(roomId: number) {
    const { rooms, recording } = this.store.getState()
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
    if (this.hasEnded || this.store.getState().rooms !== rooms) return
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
    this.draft.roomAdd(this.anchor)
  }
}
