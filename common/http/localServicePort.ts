/**
 * Where the local service listens: for each user of a computer at a port of its own, because one that another user has
 * started knows neither his players nor his files. Windows has no such user ids.
 */
export const localServicePort = (userId = 0) => (userId ? 3201 + (userId % 100) : 3200)
