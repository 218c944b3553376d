// The page reaches this through the section ramTrace.
export interface RamDebugCalls {
  writeTraceToProjectTmp(trace: { filename: string; content: TraceContent }): Promise<{ path: string }>
}

/** The text itself, or the file that the page has handed over: as one text, a megabyte would hold up its pictures. */
export type TraceContent = string | { path: string }
