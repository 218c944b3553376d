// WAV and MP3 files out of samples between -1 and 1.
import { execFileSync } from 'node:child_process'
import { rmSync, writeFileSync } from 'node:fs'

/** `channels` are one or two lists of samples. */
export function wavWrite(path, channels, rate) {
  const frameBytes = channels.length * 2
  const data = Buffer.alloc(channels[0].length * frameBytes)
  for (const [channel, samples] of channels.entries())
    for (const [at, sample] of samples.entries())
      data.writeInt16LE(Math.round(sample * 32767), at * frameBytes + channel * 2)
  const header = Buffer.alloc(44)
  header.write('RIFF', 0)
  header.writeUInt32LE(36 + data.length, 4)
  header.write('WAVEfmt ', 8)
  header.writeUInt32LE(16, 16)
  header.writeUInt16LE(1, 20)
  header.writeUInt16LE(channels.length, 22)
  header.writeUInt32LE(rate, 24)
  header.writeUInt32LE(rate * frameBytes, 28)
  header.writeUInt16LE(frameBytes, 32)
  header.writeUInt16LE(16, 34)
  header.write('data', 36)
  header.writeUInt32LE(data.length, 40)
  writeFileSync(path, Buffer.concat([header, data]))
}

/** Encodes with `lame`, a package of Debian. The same samples give the same file. */
export function mp3Write(path, channels, rate) {
  const wavPath = path.replace(/mp3$/, 'wav')
  wavWrite(wavPath, channels, rate)
  try {
    execFileSync('lame', ['--quiet', '-q', '0', '-b', '128', wavPath, path], { stdio: 'inherit' })
  } finally {
    rmSync(wavPath)
  }
}
