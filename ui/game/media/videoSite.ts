import { useEffect, useState } from 'react'

/** The id of a video, in the link of its page or in a short link. */
const videoSiteIdOf = (url: string): string | undefined =>
  /(?:youtube[^/]*\/watch\?v=|youtu\.be\/)([^&?#\r\n]+)/.exec(url)?.[1]

/** An address without an id is loaded as it is. */
export function getYouTubeEmbedUrl(url: string, serverBase: string): string {
  const id = videoSiteIdOf(url)
  return id ? `${serverBase}/youtube-embed?v=${id}` : url
}

/** Adds parameters for the embedded video player, such as "autoplay=1". */
export const embedUrlWith = (embedUrl: string, parameters: string): string =>
  `${embedUrl}${embedUrl.includes('?') ? '&' : '?'}${parameters}`

export function getYouTubeThumbnail(url: string): string | undefined {
  const id = videoSiteIdOf(url)
  return id && `${ipc.videoThumbnailUrl}/vi/${id}/mqdefault.jpg`
}

/**
 * The address of the local HTTP server, whose page controls the embedded video player: undefined until it is known, and
 * empty where the server does not run. A picture then takes the place of the video.
 */
export function useLocalServerBase(): string | undefined {
  const [base, setBase] = useState<string>()
  useEffect(() => {
    let isCurrent = true
    const baseGet = async () => {
      const { status } = await ipc.apiExpressServer.serverStatusGet()
      return status === 'running' ? ipc.apiExpressServer.staticBaseGet() : ''
    }
    baseGet()
      .catch(() => '')
      .then((found) => isCurrent && setBase(found))
    return () => {
      isCurrent = false
    }
  }, [])
  return base
}

/** Sends a command to the embedded video player, whether its frame is the local page or the site itself. */
export const frameCommand = (frame: HTMLIFrameElement | null, func: string, ...args: unknown[]): void =>
  frame?.contentWindow?.postMessage(JSON.stringify({ event: 'command', func, args }), '*')
