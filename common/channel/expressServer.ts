// The program's own HTTP server on this computer, which hands game files to the page.
export interface ExpressServerCalls {
  staticRouteAdd(route: string, folder: string): Promise<string>
  staticBaseGet(): Promise<string>
  // For files in bulk, see ui/state/files/coreFiles.ts.
  filesAddressGet(): Promise<string>
  serverStatusGet(): Promise<{ status: 'stopped' | 'running' | 'error'; message: string }>
  start(): Promise<void>
  restart(): Promise<void>
}
