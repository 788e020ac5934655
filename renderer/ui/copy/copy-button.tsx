import { Check, Copy, X } from 'lucide-react'
import { type ComponentProps, useEffect, useRef, useState } from 'react'
import { IconButton } from '../button/icon-button'
import { VantriButton } from '../button/vantri-button'
import { copyToClipboard } from './copy-to-clipboard'

interface CopyOptions {
  /** A function is called on each click. */
  value: string | (() => string)
  /** Describes the value in the accessible name of a button without `text`. */
  label?: string
  iconSize?: number
  iconStrokeWidth?: number
  copiedText?: string
  copyAriaLabel?: string
  copiedAriaLabel?: string
  onCopied?: () => void
  onCopyError?: (error: unknown) => void
}

/** With `text` the component is a button with an icon and that text, otherwise an icon button. */
type CopyButtonProps = CopyOptions &
  (
    | ({ text: string } & Omit<ComponentProps<typeof VantriButton>, keyof CopyOptions | 'onClick'>)
    | ({ text?: undefined } & Omit<
        ComponentProps<typeof IconButton>,
        keyof CopyOptions | 'onClick' | 'actionIcon'
      >)
  )

const COPIED_STATE_MS = 1_500

export function CopyButton({
  value,
  label = 'value',
  iconSize = 14,
  iconStrokeWidth = 2,
  copiedText = 'Copied',
  copyAriaLabel = `Copy ${label}`,
  copiedAriaLabel = `${label} copied`,
  onCopied,
  onCopyError,
  ...button
}: CopyButtonProps) {
  const [outcome, setOutcome] = useState<'copied' | 'failed'>()
  const resetTimer = useRef<ReturnType<typeof setTimeout>>(undefined)
  const isMounted = useRef(false)
  useEffect(() => {
    isMounted.current = true
    return () => {
      isMounted.current = false
      clearTimeout(resetTimer.current)
    }
  }, [])

  const showOutcome = (next: 'copied' | 'failed') => {
    if (!isMounted.current) return
    setOutcome(next)
    clearTimeout(resetTimer.current)
    resetTimer.current = setTimeout(() => setOutcome(undefined), COPIED_STATE_MS)
  }
  const copy = async () => {
    try {
      await copyToClipboard(typeof value === 'function' ? value() : value)
    } catch (error) {
      showOutcome('failed')
      onCopyError?.(error)
      return
    }
    showOutcome('copied')
    onCopied?.()
  }

  const Icon = outcome === 'copied' ? Check : outcome === 'failed' ? X : Copy
  if (button.text !== undefined) {
    const { text, ...attributes } = button
    return (
      <VantriButton
        leftNode={<Icon size={iconSize} strokeWidth={iconStrokeWidth} aria-hidden />}
        {...attributes}
        onClick={copy}
      >
        {outcome === 'copied' ? copiedText : text}
      </VantriButton>
    )
  }
  const { text: _, ...attributes } = button
  return (
    <IconButton
      iconProps={{ strokeWidth: iconStrokeWidth, style: { width: iconSize, height: iconSize } }}
      ariaLabel={outcome === 'copied' ? copiedAriaLabel : copyAriaLabel}
      {...attributes}
      actionIcon={Icon}
      onClick={copy}
    />
  )
}
