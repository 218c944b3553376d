import { initLogger } from '../../core/system/LoggerApi'
import { folderTemporary } from './temporaryFiles'
import './waitForLonger'

// Nearly everything in the core writes into its log.
initLogger(folderTemporary())
