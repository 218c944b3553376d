import { initLogger } from '../../core/logger/LoggerApi'
import { folderTemporary } from './temporaryFiles'

// Nearly everything in the core writes into its log.
initLogger(folderTemporary())
