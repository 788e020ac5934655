import { type LucideIcon, Pause, Phone, PhoneOff, SquareParking } from 'lucide-react'
import type { ComponentProps, KeyboardEvent } from 'react'
import { UNDONE_BY_SECOND_CLICK } from '@/core/page/accidental-clicks'
import { classNames } from '@/ui/theme/class-names'
import styles from './incoming-call-action-tile.module.css'

/** The options for an incoming call. Some also end, hold or park the current call. */
export const CallActionVariant = {
  Reject: 'reject',
  Accept: 'accept',
  EndAndAccept: 'endAndAccept',
  HoldAndAccept: 'holdAndAccept',
  ParkAndAccept: 'parkAndAccept',
} as const
export type CallActionVariant = (typeof CallActionVariant)[keyof typeof CallActionVariant]

type Circle = [icon: LucideIcon, kind: 'end' | 'accept' | 'keep']

const ACCEPT: Circle = [Phone, 'accept']

/** The icons of each option. The one for the current call comes first. */
const CIRCLES: Record<CallActionVariant, Circle[]> = {
  reject: [[PhoneOff, 'end']],
  accept: [ACCEPT],
  endAndAccept: [[PhoneOff, 'end'], ACCEPT],
  holdAndAccept: [[Pause, 'keep'], ACCEPT],
  parkAndAccept: [[SquareParking, 'keep'], ACCEPT],
}

interface IncomingCallActionTileProps extends ComponentProps<'button'> {
  variant: CallActionVariant
  /** Whether the tile's menu is open. */
  isActive?: boolean
  /** Whether Enter and Space press the tile. False while the user may still be typing on the page. */
  allowKeyboardActivation?: boolean
}

export function IncomingCallActionTile({
  variant,
  isActive = false,
  allowKeyboardActivation = true,
  onKeyDown,
  className,
  children,
  ...attributes
}: IncomingCallActionTileProps) {
  const handleKeyDown = (event: KeyboardEvent<HTMLButtonElement>) => {
    if (allowKeyboardActivation || (event.key !== 'Enter' && event.key !== ' ')) {
      onKeyDown?.(event)
      return
    }
    event.preventDefault()
    event.stopPropagation()
  }
  return (
    <button
      type="button"
      {...UNDONE_BY_SECOND_CLICK}
      {...attributes}
      className={classNames(styles.tile, className)}
      data-active={isActive || undefined}
      onKeyDown={handleKeyDown}
    >
      <span className={styles.circles}>
        {CIRCLES[variant].map(([Icon, kind]) => (
          <span key={kind} className={classNames(styles.circle, styles[kind])}>
            <Icon size={24} aria-hidden />
          </span>
        ))}
      </span>
      <span>{children}</span>
    </button>
  )
}

/** Fills the space of a missing tile, so that the other tiles keep their positions. */
export function CallActionTilePlaceholder() {
  return <div className={styles.placeholder} />
}
