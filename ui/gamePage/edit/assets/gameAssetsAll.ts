import type { Game, GameAsset } from '../../../../common/records'

/** Each asset once; where both lists have it, as `assets` has it. */
export function gameAssetsAll({ assets, filteredAssets }: Game): GameAsset[] {
  const all = new Map((filteredAssets ?? []).map((asset) => [asset.id, asset]))
  for (const asset of assets ?? []) all.set(asset.id, asset)
  return [...all.values()]
}
