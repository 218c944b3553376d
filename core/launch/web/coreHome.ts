/** Where RetroArch's web build has its files, in the file system that exists only in the page. */
export const CORE_HOME = '/home/web_user/retroarch'
