// Signs in to the site of RetroAchievements, takes the game's achievements from it, judges them after every frame, and
// tells the site what the player has earned.
import type { MemoryPart } from '../Machine'
import type { Settings } from '../settings'
import { GameMemory } from './GameMemory'
import { Leaderboard, type LeaderboardPast } from './Leaderboard'
import { siteCall } from './siteCall'
import { Trigger, type TriggerPast } from './Trigger'

const SITE = 'https://retroachievements.org'
const PING_MS = 120_000
/** Value of `Flags` for published achievements. Others are still tested by their authors. */
const PUBLISHED = 3

interface SiteAchievement {
  ID: number
  Title: string
  Description: string
  MemAddr: string
  Flags: number
}
interface SiteLeaderboard {
  ID: number
  Title: string
  Mem: string
}
interface SiteGame {
  GameId: number
  Title: string
  ImageIconUrl?: string
  Sets: { Achievements: SiteAchievement[]; Leaderboards: SiteLeaderboard[] }[]
}

interface Parts {
  settings: Settings
  memoryGet(): MemoryPart[]
  /** The site identifies the game by its hash, and expects a hash of the main values as a signature. */
  gameHashGet(): Promise<string>
  textHashGet(text: string): Promise<string>
  print(line: string): void
}

interface Past {
  memory: GameMemory['past']
  triggers: Record<string, TriggerPast>
  leaderboards: Record<string, LeaderboardPast>
}

export class Achievements {
  /** In hardcore mode the core refuses save states, cheats and rewinding. */
  isHardcore: boolean
  private readonly memory: GameMemory
  private readonly triggers = new Map<SiteAchievement, Trigger>()
  private readonly leaderboards = new Map<SiteLeaderboard, Leaderboard>()
  private readonly siteUrl: string
  private caller = {}
  private game: SiteGame | null = null
  private gameHash = ''
  private ping: ReturnType<typeof setInterval> | undefined
  private isClosed = false

  constructor(private readonly parts: Parts) {
    const { settings } = parts
    this.memory = new GameMemory(parts.memoryGet)
    this.siteUrl = settings.cheevos_custom_host || SITE
    this.isHardcore = settings.cheevos_hardcore_mode_enable === 'true'
    this.start().catch((error) => {
      this.isHardcore = false
      this.print(`No achievements: ${error instanceof Error ? error.message : error}`)
    })
  }

  frameJudge() {
    if (!this.triggers.size && !this.leaderboards.size) return
    this.memory.update()
    for (const [achievement, trigger] of this.triggers) if (trigger.frameJudge()) void this.award(achievement)
    for (const [board, leaderboard] of this.leaderboards) {
      const event = leaderboard.frameJudge()
      if (event === 'started') this.print(`Leaderboard attempt started: ${board.Title}`)
      if (event === 'cancelled') this.print(`Leaderboard attempt failed: ${board.Title}`)
      if (event === 'submitted') void this.submit(board, leaderboard.value)
    }
  }

  /** The console was switched off and on again. */
  reset() {
    this.past = null
  }

  /** The progress that a save state contains, so that hits counted before it do not count twice. */
  get past(): Past | null {
    const pastsOf = <Kind extends { ID: number }, Past>(judges: Map<Kind, { past: Past }>) =>
      Object.fromEntries([...judges].map(([{ ID }, { past }]) => [ID, past]))
    return {
      memory: this.memory.past,
      triggers: pastsOf(this.triggers),
      leaderboards: pastsOf(this.leaderboards),
    }
  }
  /** Null for a save state without progress of achievements. */
  set past(past: Past | null) {
    this.memory.past = past?.memory ?? {}
    for (const judges of [this.triggers, this.leaderboards]) for (const judge of judges.values()) judge.reset()
    for (const [{ ID }, trigger] of this.triggers) if (past?.triggers[ID]) trigger.past = past.triggers[ID]
    for (const [{ ID }, board] of this.leaderboards) if (past?.leaderboards[ID]) board.past = past.leaderboards[ID]
  }

  /** Requests to the site that are under way continue. */
  close() {
    this.isClosed = true
    clearInterval(this.ping)
  }

  private async start() {
    const { settings, gameHashGet } = this.parts
    const { cheevos_username: u = '', cheevos_password: p = '' } = settings
    const login = await this.call('login2', { u, p })
    this.caller = { u, t: login.Token }
    this.print(`${u} is signed in`)
    this.gameHash = await gameHashGet()
    const answer = await this.call('achievementsets', { m: this.gameHash })
    const game = answer as unknown as SiteGame
    const values = { g: game.GameId, h: Number(this.isHardcore), m: this.gameHash }
    const session = await this.call('startsession', values)
    if (this.isClosed) return
    const unlocks = (this.isHardcore ? session.HardcoreUnlocks : session.Unlocks) as { ID: number }[]
    this.game = game
    this.judgesCreate(game, new Set(unlocks.map(({ ID }) => ID)))
    this.print(`Achievements left to earn in ${game.Title}: ${this.triggers.size}`)
    const ping = { ...this.caller, ...values, m: `Playing ${game.Title}`, x: this.gameHash }
    this.ping = setInterval(() => {
      // A lost ping does no harm, because the next one follows.
      siteCall(this.siteUrl, 'ping', ping, () => false).catch(() => {})
    }, PING_MS)
    // The program watches for this picture and shows it with its notice that achievements are on.
    if (game.ImageIconUrl) await fetch(game.ImageIconUrl).catch(() => {})
  }

  private judgesCreate({ Sets }: SiteGame, earned: Set<number>) {
    const known = <Kind extends { ID: number }, Judge>(judges: Map<Kind, Judge>, kind: Kind, make: () => Judge) => {
      try {
        judges.set(kind, make())
      } catch (error) {
        this.print(`${kind.ID} cannot be judged: ${(error as Error).message}`)
      }
    }
    for (const { Achievements, Leaderboards } of Sets) {
      for (const achievement of Achievements)
        if (achievement.Flags === PUBLISHED && !earned.has(achievement.ID))
          known(this.triggers, achievement, () => new Trigger(achievement.MemAddr, this.memory))
      for (const board of Leaderboards) known(this.leaderboards, board, () => new Leaderboard(board.Mem, this.memory))
    }
  }

  private async award({ ID, Title, Description }: SiteAchievement) {
    this.print(`Awarding achievement ${ID}: ${Title} (${Description})`)
    const h = Number(this.isHardcore)
    const answer = await this.tell('awardachievement', { a: ID, h, m: this.gameHash }, [ID, h])
    if (answer?.AchievementsRemaining === 0)
      this.print(`${this.isHardcore ? 'Mastered' : 'Completed'} ${this.game?.Title}`)
  }

  private async submit({ ID, Title }: SiteLeaderboard, value: number) {
    this.print(`Submitted ${value} to the leaderboard ${Title}`)
    await this.tell('submitlbentry', { i: ID, s: value, m: this.gameHash }, [ID, value])
  }

  /** Sends a request that the site accepts only with a signature of its two main values. */
  private async tell(operation: string, values: Record<string, string | number>, [first, last]: [number, number]) {
    const { textHashGet, settings } = this.parts
    const v = await textHashGet(`${first}${settings.cheevos_username}${last}`)
    try {
      // Repeated also after the game has ended: what the player has earned must reach the site.
      const answer = await siteCall(this.siteUrl, operation, { ...this.caller, ...values, v })
      if (answer.Success) return answer
      this.print(`The site refused ${operation} ${first}: ${answer.Error}`)
    } catch (error) {
      this.print(`The site could not be told of ${operation} ${first}: ${(error as Error).message}`)
    }
    return null
  }

  private async call(operation: string, values: Record<string, string | number>) {
    const answer = await siteCall(this.siteUrl, operation, { ...this.caller, ...values }, () => !this.isClosed)
    if (!answer.Success) throw new Error(answer.Error)
    return answer
  }

  private print(line: string) {
    this.parts.print(`[RCHEEVOS] ${line}`)
  }
}
