export const EASE_IN = 'cubic-bezier(0.32, 0, 0.67, 0)'
export const EASE_OUT = 'cubic-bezier(0.33, 1, 0.68, 1)'

/** Goes past its end by more or less, and settles there. */
export const backOut = (progress: number, overshoot: number): number =>
  1 + (overshoot + 1) * (progress - 1) ** 3 + overshoot * (progress - 1) ** 2

/** `backOut` as CSS and Web Animations take it. */
export const easeBack = (overshoot: number): string =>
  `linear(${Array.from({ length: 25 }, (_, at) => backOut(at / 24, overshoot).toFixed(4)).join(', ')})`
