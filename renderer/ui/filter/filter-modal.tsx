/*
 * Lets the user change filters without affecting the page until they are applied. The chips and
 * clear buttons replace the edited copy through `change`, and `apply` hands it over and then
 * closes the dialog. Closing in another way leaves the page's filters alone, and the next opening
 * starts from them again.
 */
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useKeyPress } from '@/core/keyboard/key-press'
import { ButtonVariant, VantriButton } from '../button/vantri-button'
import { ModalDialog } from '../dialog/modal-dialog'
import {
  clearFilterSection,
  type FilterSection,
  listDisabledFilterItems,
  reapplyFilterSelection,
  toggleFilterItem,
} from './filter-sections'
import { findElementHandlingEnter, useLastClickedControl } from './modal/enter-handling'
import { FilterSectionPanel } from './modal/filter-section-panel'

interface FilterModalProps {
  filterSections?: readonly FilterSection[]
  isOpen: boolean
  onFiltersApplied: (sections: readonly FilterSection[]) => void
  onClose: () => void
}

/** Edits a copy of the sections, which is passed to the page when the user applies the filters. */
export function FilterModal({ filterSections = [], isOpen, onFiltersApplied, onClose }: FilterModalProps) {
  const { t } = useTranslation()
  // Opening the dialog resets the copy. Items that load later, such as users, are added and the selection is kept.
  const sectionsKey = isOpen && JSON.stringify(filterSections)
  const [edited, setEdited] = useState({ sectionsKey, sections: filterSections })
  // Setting state during rendering makes React render again at once, before the old sections are
  // shown. The comparison uses the content, so a new array with equal sections changes nothing,
  // and storing the new key ends the repetition.
  if (sectionsKey !== edited.sectionsKey) {
    const { sections } = edited
    // A stored key of false means that the dialog was closed until now, so the page's filters are
    // taken as they are.
    const mergedSections =
      edited.sectionsKey === false ? filterSections : reapplyFilterSelection(sections, filterSections)
    setEdited({ sectionsKey, sections: isOpen ? mergedSections : sections })
  }
  const { sections } = edited
  // Keeps the current key, so an edit is not mistaken for new data from the page.
  const change = (next: readonly FilterSection[]) => setEdited({ sectionsKey, sections: next })

  const apply = () => {
    onFiltersApplied(sections)
    onClose()
  }
  const pressedControl = useLastClickedControl(isOpen)
  useKeyPress({
    filter: event => {
      // The user may still hold down the key that opened the dialog.
      if (!isOpen || event.key !== 'Enter' || event.repeat || event.isComposing) return false
      const control = findElementHandlingEnter(event)
      // Enter applies when no control would handle it, or when that control is the one clicked
      // last. A chip reached by keyboard keeps Enter for itself.
      return control === null || control === pressedControl.current
    },
    onPress: event => {
      // Otherwise the browser would also click the focused chip or button.
      event.preventDefault()
      apply()
    },
  })
  return (
    <ModalDialog
      open={isOpen}
      onClose={onClose}
      title={t('filterModal.header')}
      size="xl"
      footer={
        <>
          <VantriButton
            variant={ButtonVariant.Default_100}
            onClick={() => change(sections.map(clearFilterSection))}
          >
            {t('toolbar.clearAll')}
          </VantriButton>
          <VantriButton onClick={apply}>{t('filterModal.apply')}</VantriButton>
        </>
      }
    >
      {sections.map((section, sectionIndex) => (
        <FilterSectionPanel
          key={section.id}
          section={section}
          sectionIndex={sectionIndex}
          disabledItems={listDisabledFilterItems(section, sections)}
          onSectionFiltersCleared={() => change(sections.with(sectionIndex, clearFilterSection(section)))}
          onFilterItemClicked={position => change(toggleFilterItem(sections, position))}
        />
      ))}
    </ModalDialog>
  )
}
