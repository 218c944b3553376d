/** A stored record without the id of its owner, which callers must not see. */
export const ownerOmit = <Stored extends { accountId: string }>({ accountId: _, ...record }: Stored) => record
