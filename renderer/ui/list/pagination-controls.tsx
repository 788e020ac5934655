import { ChevronLeft, ChevronRight, Ellipsis } from 'lucide-react'
import { memo } from 'react'
import { type TranslationFunction, translateText } from '@/core/texts/translate-text'
import { DISABLED_BUTTON_ATTRIBUTES } from '@/ui/button/disabled-button'
import { classNames } from '@/ui/theme/class-names'
import { buildPageList } from './page-list'
import styles from './pagination.module.css'

interface PaginationControlsProps {
  currentPage: number
  totalPages: number
  onPageChange: (page: number) => void
  isLoading?: boolean | undefined
  t?: TranslationFunction | undefined
  /** The group of translation keys with the names of the buttons. */
  i18nPrefix: string
  size?: 'default' | 'sm'
}

/** Buttons for the pages of a list. */
export const PaginationControls = memo(function PaginationControls({
  currentPage,
  totalPages,
  onPageChange,
  isLoading = false,
  t,
  i18nPrefix,
  size = 'default',
}: PaginationControlsProps) {
  // An empty list also has one page.
  const lastPage = Math.max(1, totalPages)
  return (
    <div className={classNames(styles.controls, size === 'sm' && styles.small)}>
      <button
        type="button"
        aria-label={translateText(t, `${i18nPrefix}.previousPage`, 'Previous page')}
        onClick={() => onPageChange(currentPage - 1)}
        {...((isLoading || currentPage <= 1) && DISABLED_BUTTON_ATTRIBUTES)}
      >
        <ChevronLeft size={16} aria-hidden />
      </button>
      {buildPageList(currentPage, lastPage).map(entry =>
        typeof entry === 'number' ? (
          <button
            key={entry}
            type="button"
            aria-current={entry === currentPage ? 'page' : undefined}
            onClick={() => lastPage > 1 && onPageChange(entry)}
            {...(isLoading && DISABLED_BUTTON_ATTRIBUTES)}
          >
            {entry}
          </button>
        ) : (
          <button
            key="ellipsis"
            type="button"
            aria-label={translateText(t, `${i18nPrefix}.jumpToPage`, 'Jump to page {{page}}', {
              page: entry.targetPage,
            })}
            onClick={() => onPageChange(entry.targetPage)}
            {...(isLoading && DISABLED_BUTTON_ATTRIBUTES)}
          >
            <Ellipsis size={16} aria-hidden />
          </button>
        ),
      )}
      <button
        type="button"
        aria-label={translateText(t, `${i18nPrefix}.nextPage`, 'Next page')}
        onClick={() => onPageChange(currentPage + 1)}
        {...((isLoading || currentPage >= lastPage) && DISABLED_BUTTON_ATTRIBUTES)}
      >
        <ChevronRight size={16} aria-hidden />
      </button>
    </div>
  )
})
