// The page reaches this through the section ramTrace.
export interface RamDebugCalls {
  writeTraceToProjectTmp(trace: { filename: string; content: TraceContent }): Promise<{ path: string }>
}

/**
 * The text itself, or the path of the uploaded file: a text of megabytes in the request channel would hold up the page.
 */
export type TraceContent = string | { path: string }
