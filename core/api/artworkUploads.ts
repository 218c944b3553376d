// Pictures that the player adds to a game. Each is sent as a form, and a refusal throws with the service's reason.
import type { BezelAutomap, GameAssetUpload, UserAssetKind } from '../../common/channel/vantor/curation'
import type { DynamicBezelMap, GameAsset, Id, UserGame } from '../../common/records'
import { serviceMessageText } from '../../common/serviceAnswer'
import { formUpload, type UploadBase, type UploadOptions } from './formUpload'
import { imageMimeTypeGet } from './imageMimeType'
import { servicePath } from './table/ServiceClient'

type Bytes = Uint8Array | ArrayBuffer

const blobOf = (bytes: Bytes, type: string) => new Blob([bytes as ArrayBuffer], { type })

export async function customAssetUpload(
  base: UploadBase,
  gameId: Id,
  assetKind: UserAssetKind,
  bytes: Bytes,
  fileName: string,
  mimeType?: string,
): Promise<UserGame> {
  const form = new FormData()
  form.append('file', blobOf(bytes, imageMimeTypeGet(fileName, mimeType)), fileName)
  const path = servicePath`/account/user-games/${gameId}/custom-asset`
  const options = { query: { ...base.identityFor(), assetKind }, fallback: 'Upload failed', textOf: constraintsJoin }
  return (await uploadOrThrow(base, path, form, options)) as unknown as UserGame
}

export async function gameAssetUpload(base: UploadBase, gameId: Id, upload: GameAssetUpload): Promise<GameAsset> {
  const { fileData, fileName, mimeTypeHint, type, region, label } = upload
  const form = new FormData()
  form.append('file', blobOf(fileData, imageMimeTypeGet(fileName, mimeTypeHint)), fileName)
  form.append('type', type)
  form.append('region', region)
  if (label?.trim()) form.append('label', label.trim())
  const path = servicePath`/account/games/${gameId}/assets/upload`
  return (await uploadOrThrow(base, path, form, { fallback: 'Upload failed' })) as unknown as GameAsset
}

const AUTOMAP_FIELDS = [
  'gameId',
  'systemCode',
  'regionKey',
  'label',
  'gridCols',
  'gridRows',
  'cellWidth',
  'cellHeight',
  'sourceImageWidth',
  'sourceImageHeight',
  'cellsJson',
] as const satisfies (keyof BezelAutomap)[]

/** Ends a slow upload, so that an old map cannot reach the service after a newer one. */
const AUTOMAP_LIMIT_MS = 15_000

export async function automapUpload(base: UploadBase, automap: BezelAutomap): Promise<DynamicBezelMap> {
  const form = new FormData()
  form.append('file', blobOf(automap.image, 'image/png'), automap.fileName || 'automap.png')
  for (const field of AUTOMAP_FIELDS) form.append(field, String(automap[field]))
  const path = '/account/dynamic-bezel-maps/automap'
  const options = { fallback: 'Automap save failed', timeoutMs: AUTOMAP_LIMIT_MS }
  return (await uploadOrThrow(base, path, form, options)) as unknown as DynamicBezelMap
}

interface RefusalOptions extends UploadOptions {
  fallback: string
  textOf?: (message: unknown) => string
}

async function uploadOrThrow(
  base: UploadBase,
  path: string,
  form: FormData,
  { fallback, textOf = serviceMessageText, ...options }: RefusalOptions,
) {
  const upload = await formUpload(base, path, form, { ...options, isTokenOptional: true })
  if (!upload.isSuccess) throw new Error(textOf(upload.answer.message) || upload.statusText || fallback)
  return upload.answer
}

// Each element of the list names one field and the rules that its value breaks.
function constraintsJoin(message: unknown): string {
  if (!Array.isArray(message)) return serviceMessageText(message)
  return message
    .map((element) => (typeof element === 'string' ? element : Object.values(element?.constraints ?? {}).join(', ')))
    .join('; ')
}
