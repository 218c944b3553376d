/*
 * Reads the region and the disc number from the parts of a file name in parentheses. Both searches
 * go from left to right and stop at the first hit.
 */
import type { RegionType } from '../../common/enumerations'
import { fileNameOf } from '../../common/fileNameOf'

const REGIONS: Record<string, RegionType> = {
  usa: 'US',
  us: 'US',
  u: 'US',
  europe: 'EU',
  eu: 'EU',
  e: 'EU',
  japan: 'JP',
  jp: 'JP',
  j: 'JP',
  world: 'W',
  w: 'W',
  uk: 'UK',
  germany: 'DE',
  france: 'FR',
  spain: 'SP',
  italy: 'IT',
  netherlands: 'NL',
  sweden: 'SW',
  norway: 'NO',
  finland: 'FN',
  greece: 'GR',
  russia: 'RU',
  australia: 'AU',
  brazil: 'BR',
  'north america': 'NA',
  'south america': 'SA',
  asia: 'AS',
  china: 'CN',
  'hong kong': 'HK',
  korea: 'KR',
}

const parentheses = (path: string) => [...fileNameOf(path).matchAll(/\(([^)]*)\)/g)].map((match) => match[1]!)

/** From the first word in parentheses that names a region: "Sonic (USA, Europe).md" is US. */
export function regionOf(path: string): RegionType {
  for (const part of parentheses(path))
    for (const word of part.split(',')) {
      // The whole text between commas has to match a key: "USA" does, "USA Rev 1" does not.
      const region = REGIONS[word.trim().toLowerCase()]
      if (region) return region
    }
  return 'UNKNOWN'
}

/** "Riven (USA) (Disc 2).chd" is disc 2. */
export function discNumberOf(path: string): number | null {
  for (const part of parentheses(path)) {
    const digits = /\b(?:disc|disk|cd)\s*(\d+)/i.exec(part)?.[1]
    // Tests the text and not the number, so "Disc 0" gives 0 instead of being passed over.
    if (digits) return Number(digits)
  }
  return null
}
