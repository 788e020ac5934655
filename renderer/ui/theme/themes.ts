/** The themes. Each is a block of variables in `variables.css`, selected by the attribute `data-theme` of the page. */
export type ThemeName = 'standard' | 'halvoro' | 'morvane' | 'brisala' | 'tiblen'

/** The values of the attribute `data-color-palette`. */
export type ColorPaletteName = 'brand' | 'red' | 'green' | 'orange' | 'cyan' | 'blue' | 'purple' | 'gray'
