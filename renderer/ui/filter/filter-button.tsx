/*
 * Opens the filter dialog from either a labeled button or an icon button, and keeps only whether
 * the dialog is open. The sections pass through to `FilterModal`, which edits its own copy and
 * hands it to `onFilterChangesApplied`. The number of active filters comes from the page and is
 * not derived from the sections.
 */
import { ListFilter } from 'lucide-react'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { CountBadge } from '../badge/count-badge'
import { IconButton, IconButtonVariant } from '../button/icon-button'
import { ButtonVariant, VantriButton } from '../button/vantri-button'
import { FilterModal } from './filter-modal'
import type { FilterSection } from './filter-sections'

interface FilterButtonProps {
  /**
   * Without sections, the dialog opens empty.
   */
  filterData?: readonly FilterSection[]
  /**
   * Replaces the label of the button, but not the heading of the dialog.
   */
  title?: string
  activeFiltersCount?: number
  onFilterChangesApplied: (sections: readonly FilterSection[]) => void
  /**
   * Called after applying as well as after closing without applying, so it does not tell whether
   * the filters changed.
   */
  onFilterModalClosed?: () => void
  /** Renders an icon button. */
  useQuickActionButton?: boolean
  isLoading?: boolean
}

export function FilterButton({
  filterData,
  title,
  activeFiltersCount: count = 0,
  onFilterChangesApplied,
  onFilterModalClosed,
  useQuickActionButton = false,
  isLoading = false,
}: FilterButtonProps) {
  const { t } = useTranslation()
  const [isOpen, setIsOpen] = useState(false)
  const label = title ?? t('filterModal.buttonTitle')
  // The icon button has no visible label or badge, so its tooltip carries the count. A count of 3
  // picks `many`.
  const tooltip = {
    none: label,
    one: t('filterModal.tooltipOneApplied', { title: label, count }),
    many: t('filterModal.tooltipManyApplied', { title: label, count }),
  }
  return (
    <>
      {useQuickActionButton ? (
        <IconButton
          actionIcon={ListFilter}
          tooltipText={tooltip[count === 0 ? 'none' : count === 1 ? 'one' : 'many']}
          tooltipDisabled={isOpen}
          variant={count > 0 ? IconButtonVariant.Active_200 : IconButtonVariant.Default_200}
          disabled={isLoading}
          onClick={() => setIsOpen(true)}
        />
      ) : (
        <VantriButton
          variant={ButtonVariant.Default_200}
          leftIcon={ListFilter}
          rightNode={count > 0 && <CountBadge count={count} size="sm" />}
          disabled={isLoading}
          onClick={() => setIsOpen(true)}
        >
          {label}
        </VantriButton>
      )}
      <FilterModal
        {...(filterData && { filterSections: filterData })}
        isOpen={isOpen}
        onFiltersApplied={onFilterChangesApplied}
        onClose={() => {
          // The dialog stays mounted and only gets `isOpen` as false, which is how it notices the
          // next opening.
          setIsOpen(false)
          onFilterModalClosed?.()
        }}
      />
    </>
  )
}
