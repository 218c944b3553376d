const hasZone = /(?:z|[+-]\d{2}:?\d{2})$/i

/** The service stores UTC, with or without a zone mark. */
export const utcTimeRead = (time: string | Date): Date =>
  time instanceof Date || hasZone.test(time) ? new Date(time) : new Date(`${time.replace(' ', 'T')}Z`)
