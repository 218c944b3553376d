export type MusicTab = 'radio' | 'quiz'

/** From the address, where anything can stand. */
export const parseMusicTab = (value: string | null | undefined): MusicTab => (value === 'quiz' ? 'quiz' : 'radio')
