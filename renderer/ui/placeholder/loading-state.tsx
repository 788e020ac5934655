import { useTranslation } from 'react-i18next'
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
}

export function LoadingState({ layout = 'centered', title, ariaLabel, size = 'xl' }: LoadingStateProps) {
  const { t } = useTranslation()
  const defaultTitle = t('loadingState.title')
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
