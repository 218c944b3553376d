/*
 * Turns frames left into whole seconds for display and tells when fewer than ten seconds remain.
 */
import { CHALLENGE_FPS } from '../../../common/challenges/challengeTime'

const SHORT_FRAMES = 10 * CHALLENGE_FPS

/** Whole seconds, as they are shown. */
export const remainingSecondsGet = (frames: number): number => Math.max(0, Math.ceil(frames / CHALLENGE_FPS))

export const isTimeShort = (remainingFrames: number): boolean => remainingFrames < SHORT_FRAMES
