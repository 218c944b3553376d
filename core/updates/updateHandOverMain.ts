import { updateHandOver } from './updateHandOver'

await updateHandOver(JSON.parse(process.argv[2]))
