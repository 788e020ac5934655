import { useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from 'react'
import { announce } from '@/core/announcements/announcer'
import { ButtonVariant, VantriButton } from '@/ui/button/vantri-button'
import type { IconComponent } from '@/ui/icons/icon-component'
import type { Health } from '../health'
import { HealthDot } from '../health-indicator'
import styles from './status-row.module.css'

/** Time after which the state is announced, even if the action has changed nothing. */
const TIMEOUT_MS = 10_000

export interface StatusActionDefinition {
  label: string
  onClick: () => void
  /** Whether the action opens another page. The results of all other actions are announced. */
  isLink?: boolean
}

interface StatusRowProps {
  icon: IconComponent
  title: string
  health: Health
  /** Actions that may solve the problem. */
  actions?: StatusActionDefinition[]
  /** A value that changes with each result, also if the result reads the same. */
  outcome?: unknown
}

export function StatusRow({ icon: Icon, title, health, actions = [], outcome }: StatusRowProps) {
  const label = useRef<HTMLSpanElement>(null)
  /** The label of the pressed button, until its result is announced. */
  const [pendingLabel, setPendingLabel] = useState<string>()
  const isPending = pendingLabel !== undefined
  const { label: text, fix, isTransient = false } = health

  const announceOutcome = useEffectEvent(() => {
    if (!isPending) return
    setPendingLabel(undefined)
    // If the button has disappeared with the problem, focusing the label makes screen readers read it.
    if (!document.activeElement || document.activeElement === document.body) label.current?.focus()
    else announce(text)
  })
  // A layout effect, because the dialog would otherwise move the focus to its first button.
  // biome-ignore lint/correctness/useExhaustiveDependencies: each result is announced
  useLayoutEffect(() => {
    if (!isTransient) announceOutcome()
  }, [text, isTransient, outcome])
  useEffect(() => {
    if (!isPending) return
    const timer = setTimeout(() => announceOutcome(), TIMEOUT_MS)
    return () => clearTimeout(timer)
  }, [isPending])
  return (
    <li className={styles.row}>
      <Icon width={20} height={20} aria-hidden />
      <span className={styles.title}>{title}</span>
      <HealthDot level={health.level} />
      <span ref={label} tabIndex={-1}>
        {text}
      </span>
      {fix && <p>{fix}</p>}
      {actions.map(action => (
        <VantriButton
          key={action.label}
          size="sm"
          variant={ButtonVariant.Default_200}
          isLoading={pendingLabel === action.label}
          onClick={() => {
            if (!action.isLink) setPendingLabel(action.label)
            action.onClick()
          }}
        >
          {action.label}
        </VantriButton>
      ))}
    </li>
  )
}
