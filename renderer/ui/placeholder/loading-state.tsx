import { type TranslationFunction, translateText } from '@/core/texts/translate-text'
import styles from './loading-state.module.css'
import type { PlaceholderPlacement } from './placeholder'
import { Spinner, type SpinnerSize } from './spinner'

interface LoadingStateProps {
  layout?: PlaceholderPlacement
  /** An empty title shows only the spinner. */
  title?: string
  /** The accessible name of a spinner without a title. */
  ariaLabel?: string
  size?: SpinnerSize
  t?: TranslationFunction
}

export function LoadingState({ layout = 'centered', title, ariaLabel, size = 'xl', t }: LoadingStateProps) {
  const defaultTitle = translateText(t, 'loadingState.title', 'Loading')
  const shownTitle = title ?? defaultTitle
  return (
    <div
      className={styles[layout]}
      role="status"
      aria-busy
      aria-label={shownTitle ? undefined : ariaLabel || defaultTitle}
    >
      <Spinner size={size} />
      {shownTitle && <p className={styles.title}>{shownTitle}</p>}
    </div>
  )
}
