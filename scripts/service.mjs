// npm run service: the local service alone.
import { packagesInstall } from './prepare.mjs'

packagesInstall()
const { buildProgram } = await import('./build.mjs')
await buildProgram()
await import('../build/program/service.js')
