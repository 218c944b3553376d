export function browserFind(): string
export function snapGet(path: string): { command: string; name: string } | null
