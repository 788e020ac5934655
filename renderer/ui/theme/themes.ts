/** A theme is a block of variables in `variables.css`, chosen by the attribute `data-theme` of the page. */
export type ThemeName = 'standard' | 'halvoro' | 'morvane' | 'brisala' | 'tiblen'
