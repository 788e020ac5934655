/** The themes of the editions. The attribute `data-theme` of the page selects their variables in `variables.css`. */
export type PartnerThemeName = 'standard' | 'halvoro' | 'morvane' | 'brisala' | 'tiblen'

/** The colors of badges, notices and controls: the values of the attribute `data-color-palette`. */
export type AccentColorName = 'brand' | 'red' | 'green' | 'orange' | 'cyan' | 'blue' | 'purple' | 'gray'
