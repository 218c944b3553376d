import { loggerGet } from '../../system/LoggerApi'

export const saveLog = (text: string) => loggerGet().info(`[SaveSync] ${text}`)
export const saveWarn = (text: string) => loggerGet().warn(`[SaveSync] ${text}`)
