/** For the `tick` of an axis. The library sets a color on each label, which no style sheet can override. */
export const AXIS_LABEL_PROPS = { fill: 'var(--fg-muted)' }
