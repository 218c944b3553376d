/** Below 0 when the first version is older. A pre-release, such as 1.2.0-beta.1, comes before its release. */
export function versionCompare(one: string, other: string): number {
  const [oneRelease, onePre] = partsOf(one)
  const [otherRelease, otherPre] = partsOf(other)
  const difference = listCompare(oneRelease, otherRelease)
  if (difference) return difference
  if (!onePre.length || !otherPre.length) return otherPre.length - onePre.length
  return listCompare(onePre, otherPre)
}

function partsOf(version: string): [release: string[], preRelease: string[]] {
  const [release, ...preRelease] = version.trim().replace(/^v/i, '').replace(/\+.*$/, '').split('-')
  return [release.split('.'), preRelease.length ? preRelease.join('-').split('.') : []]
}

function listCompare(one: string[], other: string[]): number {
  for (let index = 0; index < Math.max(one.length, other.length); index++) {
    const [left = '', right = ''] = [one[index], other[index]]
    const [leftNumber, rightNumber] = [Number(left), Number(right)]
    const areNumbers = !Number.isNaN(leftNumber) && !Number.isNaN(rightNumber)
    if (areNumbers && leftNumber !== rightNumber) return leftNumber - rightNumber
    if (!areNumbers && left !== right) return left < right ? -1 : 1
  }
  return 0
}
