/*
 * Draws a stylized call window as a single SVG, with a sidebar on the left and a call with its
 * buttons on the right. Positions are fixed in a space of 524 by 300 units, so the picture scales
 * as a whole, and the colours are left to the style sheet.
 */
import { SvgImage } from '@/ui/icons/svg-image'
import styles from './call-screen-illustration.module.css'

/**
 * Positions of the round buttons. They are 38 units apart, from 209 to 437, so index 3 lies at
 * 323, right below the centre of the ring. The last one gets the style `end`.
 */
const BUTTONS = [0, 1, 2, 3, 4, 5, 6]

/** A simple drawing of the phone during a call. */
export function CallScreenIllustration({ className }: { className: string | undefined }) {
  // The sidebar bars vary in width by the remainder of y: 58 gives 38 + 1 * 12 = 50, 86 gives 62
  // and 114 gives 38.
  return (
    <SvgImage viewBox="0 0 524 300" className={className}>
      <rect x="1" y="1" width="522" height="298" rx="12" className={styles.window} />
      <path d="M1 37H523M122 37V299" className={styles.line} />
      {[18, 32, 46].map(x => (
        <circle key={x} cx={x} cy="19" r="4" className={styles.faint} />
      ))}
      {[58, 86, 114, 142, 170].map(y => (
        <g key={y} className={styles.faint}>
          <rect x="18" y={y} width="14" height="14" rx="4" />
          <rect x="40" y={y + 3} width={38 + (y % 3) * 12} height="8" rx="4" />
        </g>
      ))}
      <rect x="18" y="244" width="76" height="18" rx="9" className={styles.talking} />
      <rect x="262" y="56" width="122" height="12" rx="6" className={styles.text} />
      <rect x="286" y="76" width="74" height="8" rx="4" className={styles.faint} />
      <circle cx="323" cy="158" r="58" className={styles.ring} />
      <circle cx="323" cy="158" r="40" className={styles.core} />
      <path d="M305 152v12M314 144v28M323 136v44M332 146v24M341 152v12" className={styles.wave} />
      {BUTTONS.map(index => (
        <circle
          key={index}
          cx={209 + index * 38}
          cy="256"
          r="14"
          className={index === BUTTONS.length - 1 ? styles.end : styles.button}
        />
      ))}
    </SvgImage>
  )
}
