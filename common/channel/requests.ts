import type { AppUpdateState } from '../records'

// Requests that belong to no group: each has a channel of its own.
export interface ChannelRequests {
  'external-link-open'(url: string): Promise<void>
  'app-update-state-get'(): Promise<AppUpdateState>
  'app-update-restart-and-install'(): Promise<void>
  'is-full-screen'(): Promise<boolean>
  'is-window-maximized'(): Promise<boolean>
  'toggle-full-screen'(): Promise<void>
  // True when the window is maximized afterwards.
  'maximize-window'(): Promise<boolean>
  // The first value names one of the entries of OverlayBrowser, the second is its argument.
  'embedded-web-browser'(operation: keyof OverlayBrowser, argument?: unknown): Promise<unknown>
  'embedded-ra-import-browser'(operation: keyof OverlayBrowser, argument?: unknown): Promise<unknown>
}

// What the page tells the core without waiting for an answer.
export type ChannelMessage = 'minimize-window' | 'close-window' | 'app-user-file-data-flush-done'

// A web page laid over the window.
export interface OverlayBrowser {
  open(): Promise<{ ok: boolean }>
  close(): Promise<{ ok: boolean }>
  // In the page's own pixels, before zoom.
  setBounds(rect: OverlayBounds): Promise<{ ok: boolean }>
  loadUrl(url: string): Promise<{ ok: boolean }>
  goBack(): Promise<{ ok: boolean }>
  goForward(): Promise<{ ok: boolean }>
  reload(): Promise<{ ok: boolean }>
  navigationState(): Promise<OverlayNavigationState>
  extract(): Promise<OverlayPageCopy>
}

export interface OverlayBounds {
  x: number
  y: number
  width: number
  height: number
}

export interface OverlayNavigationState {
  canGoBack: boolean
  canGoForward: boolean
  // Only the import browser tells it.
  url?: string
}

export interface OverlayPageCopy {
  url: string
  title: string
  text: string
  html: string
  htmlTruncated: boolean
}
