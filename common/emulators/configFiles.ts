import { IniTemplateType } from '../enumerations'

const CORE_OPTIONS_FILE = 'retroarch-core-options.cfg'
const RETROARCH_FILE = 'retroarch.cfg'

/** How the service names the kind of a settings file. */
export const overrideTypeGet = (fileName: string): IniTemplateType =>
  fileName.toLowerCase() === CORE_OPTIONS_FILE ? IniTemplateType.INI_DEFAULT_CORE : IniTemplateType.INI_DEFAULT

/** The options of cores are set for each core, RetroArch's own settings for all of them. */
export const isFileOfPage = (fileName: string, isCorePage: boolean): boolean =>
  fileName.toLowerCase() !== (isCorePage ? RETROARCH_FILE : CORE_OPTIONS_FILE)
