/** For the `tick` of an axis. The library sets a color on each label, which no style sheet can override. */
export const AXIS_TEXT = { fill: 'var(--fg-muted)' }
