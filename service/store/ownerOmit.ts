/** A stored record without its owner, who is nobody's business outside the service. */
export const ownerOmit = <Stored extends { accountId: string }>({ accountId: _, ...record }: Stored) => record
