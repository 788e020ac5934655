import type { CSSProperties } from 'react'

/** How a control looks while its action runs. */
export const busyCursorStyle: CSSProperties = { cursor: 'progress', opacity: 0.6 }
