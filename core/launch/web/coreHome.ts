/** The home folder of RetroArch's web build, in the page's virtual file system. */
export const CORE_HOME = '/home/web_user/retroarch'
