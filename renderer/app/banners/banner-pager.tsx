/*
 * Renders a previous and a next button around the current position. It keeps no state: a click
 * only reports the direction, and the parent passes the new position back in.
 */
import { ChevronDown, ChevronUp } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { IconButton, IconButtonVariant } from '@/ui/button/icon-button'
import styles from './banner-pager.module.css'

interface BannerPagerProps {
  /** Starts at 1. */
  position: number
  total: number
  /**
   * Both buttons stay enabled at the first and last position, so the receiver has to wrap around.
   */
  onStep: (step: -1 | 1) => void
}

export function BannerPager({ position, total, onStep }: BannerPagerProps) {
  const { t } = useTranslation()
  // `as const` keeps the size a literal type instead of widening it to string.
  const buttonProps = {
    variant: IconButtonVariant.Default_000,
    size: 'xs',
    className: styles.button,
  } as const
  return (
    <div className={styles.pager}>
      <IconButton
        {...buttonProps}
        actionIcon={ChevronUp}
        ariaLabel={t('bannerPager.previous')}
        onClick={() => onStep(-1)}
      />
      <span aria-hidden>{t('bannerPager.position', { current: position, total })}</span>
      <IconButton
        {...buttonProps}
        actionIcon={ChevronDown}
        ariaLabel={t('bannerPager.next')}
        onClick={() => onStep(1)}
      />
    </div>
  )
}
