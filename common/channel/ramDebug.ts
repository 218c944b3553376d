// The page reaches this through the section ramTrace.
export interface RamDebugCalls {
  writeTraceToProjectTmp(trace: { filename: string; content: string }): Promise<{ path: string }>
}
