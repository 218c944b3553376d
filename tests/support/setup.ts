import { initLogger } from '../../core/system/LoggerApi'
import { folderTemporary } from './temporaryFiles'
import './waitForLonger'

// Nearly every service of the core uses the logger.
initLogger(folderTemporary())
