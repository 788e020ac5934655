import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useKeyPress } from '@/core/page/key-press'
import { ButtonVariant, VantriButton } from '../button/vantri-button'
import { ModalDialog } from '../dialog/modal-dialog'
import {
  clearFilterSection,
  type FilterSection,
  keepFilterChoices,
  toggleFilterItem,
} from './filter-sections'
import { FilterSectionPanel } from './modal/filter-section-panel'
import { findControl, usePressedControl } from './modal/pressed-control'

interface FilterModalProps {
  filterSections?: readonly FilterSection[]
  isOpen: boolean
  onFiltersApplied: (sections: readonly FilterSection[]) => void
  onClose: () => void
}

/** Edits a copy of the sections; the page hears of it when the user applies it. */
export function FilterModal({ filterSections = [], isOpen, onFiltersApplied, onClose }: FilterModalProps) {
  const { t } = useTranslation()
  // Begins anew when it opens. What the page learns to offer later, people for example, joins what was chosen since.
  const offer = isOpen && JSON.stringify(filterSections)
  const [edited, setEdited] = useState({ offer, sections: filterSections })
  if (offer !== edited.offer) {
    const { sections } = edited
    const offered = edited.offer === false ? filterSections : keepFilterChoices(sections, filterSections)
    setEdited({ offer, sections: isOpen ? offered : sections })
  }
  const { sections } = edited
  const change = (next: readonly FilterSection[]) => setEdited({ offer, sections: next })

  const apply = () => {
    onFiltersApplied(sections)
    onClose()
  }
  const pressed = usePressedControl(isOpen)
  useKeyPress({
    filter: event => {
      // The press that opened the dialog may still be held down.
      if (!isOpen || event.key !== 'Enter' || event.repeat || event.isComposing) return false
      const control = findControl(event)
      return control === null || control === pressed.current
    },
    onPress: event => {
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
          onSectionFiltersCleared={() => change(sections.with(sectionIndex, clearFilterSection(section)))}
          onFilterItemClicked={position => change(toggleFilterItem(sections, position))}
        />
      ))}
    </ModalDialog>
  )
}
