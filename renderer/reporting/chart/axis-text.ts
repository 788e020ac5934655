/** As an axis' `tick`: the library writes a colour of its own into each label, which no style sheet can change. */
export const AXIS_TEXT = { fill: 'var(--fg-muted)' }
