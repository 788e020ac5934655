// Fields that update the drawing when the user leaves them, instead of with each letter.
import { Minus, Plus } from 'lucide-react'
import { type ReactNode, useEffect, useEffectEvent, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useReportUnsavedWorkToAllTabs } from '@/core/session/unsaved-work'
import { IconButton, IconButtonVariant } from '@/ui/button/icon-button'
import { FormField } from '@/ui/fields/form-field'
import { VantriInput } from '@/ui/fields/vantri-input'
import { clamp, type NumberLimits, readInteger } from '../flow/stored-values'
import styles from './nodes.module.css'

interface NodeTextFieldProps {
  label: string
  value: string | null
  placeholder?: string
  error?: string | undefined
  required?: boolean
  disabled?: boolean
  maxLength?: number
  inputMode?: 'numeric' | 'tel' | 'url'
  help?: ReactNode
  /** Called with each letter, for hints that are shown immediately. */
  onType?: (text: string) => void
  onCommit: (text: string) => void
}

export function NodeTextField({
  label,
  value,
  error,
  required = false,
  disabled = false,
  help,
  onType,
  onCommit,
  ...input
}: NodeTextFieldProps) {
  const { typed, type, commit } = useUncommittedText(onCommit)
  return (
    <FormField {...{ label, error, required, disabled, help }}>
      <VantriInput
        autoComplete="off"
        {...input}
        // Typed text is kept even if the node changes meanwhile.
        value={typed ?? value ?? ''}
        onChange={event => {
          type(event.currentTarget.value)
          onType?.(event.currentTarget.value)
        }}
        onBlur={commit}
      />
    </FormField>
  )
}

/** Stores the typed text of a field until the user leaves it. */
export function useUncommittedText(onCommit: (text: string) => void) {
  const [typed, setTyped] = useState<string>()
  // Quitting the desktop app leaves the focus in the field, so this text isn't part of the drawing yet.
  useReportUnsavedWorkToAllTabs(typed !== undefined)
  const commit = () => {
    if (typed !== undefined) onCommit(typed)
    setTyped(undefined)
  }
  const commitOnUnmount = useEffectEvent(commit)
  // A node that is moved out of view unmounts without a blur event, which would lose the typed text.
  useEffect(() => () => commitOnUnmount(), [])
  return { typed, type: setTyped, commit }
}

interface NodeNumberFieldProps {
  label: string
  value: number | null
  limits: NumberLimits
  /** The buttons beside the field, which change the number by one. */
  steps?: 'up' | 'both'
  /** Whether an empty field gets the default instead of `null`. */
  isNeverEmpty?: boolean
  /** Returns a message for a value that was too high. */
  getAboveMaxError?: () => string
  onCommit: (value: number | null) => void
}

const ERROR_MS = 5_000

export function NodeNumberField({
  label,
  value,
  limits,
  steps,
  isNeverEmpty = false,
  getAboveMaxError,
  onCommit,
}: NodeNumberFieldProps) {
  const { t } = useTranslation()
  const [isAboveMax, setIsAboveMax] = useState(false)
  const commit = (text: string) => {
    const number = readInteger(text)
    if (getAboveMaxError && number !== null && number > limits.max) {
      setIsAboveMax(true)
      setTimeout(() => setIsAboveMax(false), ERROR_MS)
    }
    if (number || (isNeverEmpty && number !== null)) onCommit(clamp(number, limits))
    else onCommit(isNeverEmpty ? limits.default : null)
  }
  const step = (amount: number) => onCommit(clamp((value ?? 0) + amount, limits))
  return (
    <div className={styles.number}>
      <NodeTextField
        label={label}
        value={value === null ? null : String(value)}
        placeholder={String(limits.default)}
        inputMode="numeric"
        error={isAboveMax ? getAboveMaxError?.() : undefined}
        onCommit={commit}
      />
      {steps === 'both' && (
        <IconButton
          actionIcon={Minus}
          variant={IconButtonVariant.Default_100}
          size="xs"
          tooltipText={t('switchboard.core.timeoutDecrease')}
          disabled={!value}
          onClick={() => step(-1)}
        />
      )}
      {steps && (
        <IconButton
          actionIcon={Plus}
          variant={IconButtonVariant.Default_100}
          size="xs"
          tooltipText={t('switchboard.core.timeoutIncrease')}
          onClick={() => step(1)}
        />
      )}
    </div>
  )
}
