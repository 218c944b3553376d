/** Stands where wide art is missing, and says which. */
export const ArtMissing = ({ name }: { name: string }) => <span className="art-missing">{name}</span>
