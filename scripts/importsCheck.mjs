// Which folder may import which. In a row, `only` lists all that its folders may import of the project, and `never` what
// they may not. Tests of the upper rows' folders keep to them, too; those of the lower ones may import anything.
import { readdirSync, readFileSync } from 'node:fs'
import { join, posix } from 'node:path'
import { root } from './prepare.mjs'

const sides = [
  {
    of: ['common/'],
    never: ['core/', 'ui/', 'desktop/', 'service/', 'workers/', 'node:'],
    why: 'common/ runs in the page and in the core',
  },
  {
    of: ['core/', 'desktop/', 'workers/'],
    never: ['ui/', 'service/'],
    why: 'the core knows neither the UI nor the local service',
  },
  {
    of: ['ui/'],
    never: ['core/', 'desktop/', 'service/', 'workers/', 'node:'],
    why: 'the UI reaches the core only through ipc',
  },
]
const floors = [
  {
    of: ['ui/kit/', 'ui/input/'],
    only: ['ui/kit/', 'ui/input/', 'common/'],
    why: 'components and input know no store and no area of the program',
  },
  {
    of: ['ui/state/'],
    only: ['ui/state/', 'ui/kit/', 'ui/input/', 'common/'],
    why: 'what all areas read knows none of them',
  },
  {
    of: ['ui/'],
    except: ['ui/shell/', 'ui/main.tsx', 'ui/routes.tsx', 'ui/testing/'],
    never: ['ui/shell/'],
    why: 'the shell stands around the areas, and they do without it',
  },
]

const IMPORT = /(?:\bfrom|\bimport)\s*\(?\s*'([^']+)'/g
const FOLDERS = ['common', 'core', 'desktop', 'workers', 'ui']

const findings = FOLDERS.flatMap(sourceFilesGet).flatMap((file) => {
  const rules = (/\.test\.tsx?$/.test(file) ? sides : [...sides, ...floors]).filter(
    ({ of, except = [] }) => isBelow(file, of) && !isBelow(file, except),
  )
  return importsGet(file).flatMap((imported) => {
    const isOfProject = FOLDERS.some((folder) => imported.startsWith(`${folder}/`))
    return rules
      .filter(({ only, never = [] }) => isBelow(imported, never) || (only && isOfProject && !isBelow(imported, only)))
      .map(({ why }) => `${file} imports ${imported}, but ${why}.`)
  })
})
for (const finding of findings) console.error(finding)
process.exitCode = findings.length > 0 ? 1 : 0

function isBelow(path, starts) {
  return starts.some((start) => path.startsWith(start))
}

function sourceFilesGet(folder) {
  return readdirSync(join(root, folder), { withFileTypes: true }).flatMap((entry) => {
    const path = `${folder}/${entry.name}`
    if (entry.isDirectory()) return sourceFilesGet(path)
    return /\.tsx?$/.test(entry.name) ? [path] : []
  })
}

/** The project's own files as paths from its root, everything else as it is written. */
function importsGet(file) {
  const text = readFileSync(join(root, file), 'utf8')
  return [...text.matchAll(IMPORT)].map(([, name]) =>
    name.startsWith('.') ? posix.join(posix.dirname(file), name) : name,
  )
}
