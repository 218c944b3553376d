/*
 * Builds the Chromium implementation and hands it out typed as `Desktop`.
 */
import { ChromiumDesktop, type DesktopOptions } from './ChromiumDesktop'
import type { Desktop } from './Desktop'

export const desktopCreate = (options: DesktopOptions): Desktop => new ChromiumDesktop(options)
