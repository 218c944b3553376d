/** Screens name shapes by their class, such as "aspect-5/7" or "aspect-[5/7]"; a style wants "5/7". */
export const aspectRatioCss = (aspectRatio: string): string => /\d+\s*\/\s*\d+/.exec(aspectRatio)?.[0] ?? '5/7'
