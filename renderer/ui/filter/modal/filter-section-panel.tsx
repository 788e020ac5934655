/*
 * Draws one filter section: a heading with a clear button, and below it the rows of chips. It
 * holds no selection of its own. Clicks are reported to the parent as indexes, and the new state
 * comes back through `section` and `disabledItems`.
 */
import { useId } from 'react'
import { useTranslation } from 'react-i18next'
import { ButtonVariant, VantriButton } from '../../button/vantri-button'
import type { FilterItem, FilterItemPosition, FilterSection } from '../filter-sections'
import { FilterChip } from './filter-chip'
import styles from './filter-section-panel.module.css'

interface FilterSectionPanelProps {
  section: FilterSection
  /**
   * Index of the section in the parent's list. It is handed back in both callbacks, so it must fit
   * the list that the parent changes.
   */
  sectionIndex: number
  /**
   * Compared by identity, so these must be the very objects in `section.rows`, as
   * `listDisabledFilterItems` returns them. Copies with equal ids would leave the chips enabled.
   */
  disabledItems: readonly FilterItem[]
  onSectionFiltersCleared: (sectionIndex: number) => void
  onFilterItemClicked: (position: FilterItemPosition) => void
}

export function FilterSectionPanel({
  section: { title, rows },
  sectionIndex,
  disabledItems,
  onSectionFiltersCleared,
  onFilterItemClicked,
}: FilterSectionPanelProps) {
  const { t } = useTranslation()
  // Links the section to its heading, with an id that stays unique when several panels are shown.
  const titleId = useId()
  return (
    <section className={styles.section} aria-labelledby={titleId}>
      <header className={styles.header}>
        <h3 id={titleId} className={styles.title}>
          {title}
        </h3>
        <VantriButton
          variant={ButtonVariant.Default_100}
          size="sm"
          className={styles.clear}
          aria-label={t('filterModal.clearSection', { title })}
          data-no-autofocus
          onClick={() => onSectionFiltersCleared(sectionIndex)}
        >
          {t('filterModal.clear')}
        </VantriButton>
      </header>
      <div className={styles.rows}>
        {rows.map((row, rowIndex) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: a section always has the same rows
          <div key={rowIndex} className={styles.row}>
            {row.title && <span className={styles.rowTitle}>{row.title}</span>}
            <div className={styles.chips}>
              {row.items.map((item, itemIndex) => (
                <FilterChip
                  key={item.id}
                  item={item}
                  isDisabled={disabledItems.includes(item)}
                  onClick={() => onFilterItemClicked({ sectionIndex, rowIndex, itemIndex })}
                />
              ))}
            </div>
          </div>
        ))}
      </div>
    </section>
  )
}
