/** A theme is a block of variables in `variables.css`, chosen by the attribute `data-theme` of the page. */
export type ThemeName = 'standard' | 'halvoro' | 'morvane' | 'brisala' | 'tiblen'

/** What `data-color-palette` may name. */
export type ColorPalette = 'brand' | 'red' | 'green' | 'orange' | 'cyan' | 'blue' | 'purple' | 'gray'
