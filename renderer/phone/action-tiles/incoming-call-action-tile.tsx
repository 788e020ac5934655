import { type LucideIcon, Pause, Phone, PhoneOff, SquareParking } from 'lucide-react'
import type { ComponentProps, KeyboardEvent } from 'react'
import { classNames } from '@/ui/theme/class-names'
import styles from './incoming-call-action-tile.module.css'

/** What becomes of an incoming call, and of the one that the user talks on. */
export const CallActionVariant = {
  Reject: 'reject',
  Accept: 'accept',
  EndAndAccept: 'endAndAccept',
  HoldAndAccept: 'holdAndAccept',
  ParkAndAccept: 'parkAndAccept',
} as const
export type CallActionVariant = (typeof CallActionVariant)[keyof typeof CallActionVariant]

type Circle = [icon: LucideIcon, look: 'end' | 'accept' | 'keep']

const ACCEPT: Circle = [Phone, 'accept']

/** The current call's part first. */
const CIRCLES: Record<CallActionVariant, Circle[]> = {
  reject: [[PhoneOff, 'end']],
  accept: [ACCEPT],
  endAndAccept: [[PhoneOff, 'end'], ACCEPT],
  holdAndAccept: [[Pause, 'keep'], ACCEPT],
  parkAndAccept: [[SquareParking, 'keep'], ACCEPT],
}

interface IncomingCallActionTileProps extends ComponentProps<'button'> {
  variant: CallActionVariant
  /** Its menu is open. */
  isActive?: boolean
  /** Off while the user may be typing something else: the keys that press buttons do nothing then. */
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
      {...attributes}
      className={classNames(styles.tile, className)}
      data-active={isActive || undefined}
      onKeyDown={handleKeyDown}
    >
      <span className={styles.circles}>
        {CIRCLES[variant].map(([Icon, look]) => (
          <span key={look} className={classNames(styles.circle, styles[look])}>
            <Icon size={24} aria-hidden />
          </span>
        ))}
      </span>
      <span>{children}</span>
    </button>
  )
}

/** Keeps the others in their places where a tile is missing. */
export function CallActionTilePlaceholder() {
  return <div className={styles.placeholder} />
}
