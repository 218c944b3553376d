// Matches one file of the player to a game of the catalogue by its title, and sets or removes such a match.

import Fuse from 'fuse.js'
import { UserFileMatchModeType } from '../../common/enumerations'
import { fileNameOf } from '../../common/fileNameOf'
import type { CatalogTitleRow, Id, UserFile } from '../../common/records'
import { serviceAnswerOrThrow, serviceContentOrThrow } from '../../common/serviceAnswer'
import type { VantorApi } from '../api/VantorApi'
import { fileTitleAdjust } from './fileTitleAdjust'

export interface FileMatch {
  fuseMatch: { item: CatalogTitleRow; score: number }
  /** The id of the file, not of a game. The catalogue's game is in `fuseMatch`. */
  gameId: Id
  /** 0 to 100. */
  score: number
}

const MATCHES_MAX = 3

export class LibraryApi {
  constructor(
    private readonly vantor: Pick<
      VantorApi,
      'catalogWithGamesGet' | 'userFilesGet' | 'userFileUpdate' | 'userFilesUpdate'
    >,
  ) {}

  async fileMatchesGet(userFile: Pick<UserFile, 'id' | 'systemCode'>, title: string): Promise<FileMatch[]> {
    const catalogue = await this.vantor.catalogWithGamesGet({ systemCode: userFile.systemCode })
    const wanted = this._matcherGameTitleAdjust(title)
    if (!Array.isArray(catalogue) || !wanted) return []
    const search = new Fuse(catalogue, {
      keys: [{ name: 'titleCompare', weight: 1 }],
      includeScore: true,
      shouldSort: true,
      threshold: 0.6,
      distance: 30,
    })
    return search
      .search(wanted, { limit: MATCHES_MAX })
      .map(({ item, score = 1 }) => ({
        fuseMatch: { item, score },
        gameId: userFile.id,
        score: scoreOf(score, wanted.length, item.titleCompare.length),
      }))
      .sort((one, other) => other.score - one.score)
  }

  async fileMatchSet(match: FileMatch): Promise<void> {
    const { gameId, title } = match.fuseMatch.item
    const files = await this.vantor.userFilesGet({ matchMode: UserFileMatchModeType.COMPLETE, gameId })
    const parent: UserFile | undefined = serviceContentOrThrow(files).data[0]
    if (parent?.id === match.gameId) return
    const changes = {
      parentId: parent?.id ?? null,
      gameId,
      title,
      matchMode: UserFileMatchModeType.COMPLETE,
      matchPercent: 100,
    }
    serviceAnswerOrThrow(await this.vantor.userFileUpdate(match.gameId, changes))
    if (parent)
      serviceAnswerOrThrow(await this.vantor.userFileUpdate(parent.id, { numChildren: parent.numChildren + 1 }))
  }

  async fileMatchRemove(userFile: UserFile): Promise<UserFile> {
    const changes = {
      id: userFile.id,
      gameId: null,
      title: titleFromPath(userFile.path),
      matchMode: UserFileMatchModeType.FAILED,
      matchPercent: 0,
    }
    serviceAnswerOrThrow(await this.vantor.userFilesUpdate(userFile.systemCode, [changes]))
    return { ...userFile, ...changes, game: undefined }
  }

  /** Does nothing: files are never split, but callers expect the operation. */
  filesSplit(_files: unknown[]) {}

  _matcherGameTitleAdjust(title: string): string {
    return fileTitleAdjust(title)
  }
}

// Fuse does not lower the score of a title that is longer than the wanted one. This does, so that a sequel ranks below
// the first part.
function scoreOf(searchScore: number, wantedLength: number, foundLength: number): number {
  const score = Math.round(100 * (1 - searchScore))
  return foundLength > wantedLength ? Math.round((score * wantedLength) / foundLength) : score
}

function titleFromPath(path: string): string {
  const name = fileNameOf(path)
  const dot = name.lastIndexOf('.')
  return (dot < 0 ? name : name.replace(name.slice(dot), ''))
    .replace(/[_([].*?[)\]]/g, ' ')
    .replace(/\s+/g, ' ')
    .trim()
}
