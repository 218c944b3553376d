/** Save states and usage events carry their time in UTC without a zone mark: "2024-05-01 18:03:09". */
export const plainTime = (time: Date) => time.toISOString().slice(0, 19).replace('T', ' ')
