import { useEffect, useId, useRef } from 'react'
import { useTranslation } from 'react-i18next'
import type { PbxPage } from '../user-pbx-list'
import { PbxOption } from './pbx-option'
import styles from './picker.module.css'
import type { PbxPickerProps } from './picker-props'
import { useActiveOption } from './use-active-option'

/** All PBXs of a user who has few. The list itself has the focus. */
export function PlainPbxList({
  page,
  currentPbxId,
  onSelect,
  listLabelledBy,
}: PbxPickerProps & { page: PbxPage }) {
  const { t } = useTranslation()
  const pickerId = useId()
  const list = useRef<HTMLDivElement>(null)
  useEffect(() => list.current?.focus({ preventScroll: true }), [])

  const options = page.results.map(pbx => ({ id: `${pickerId}-main-${pbx.id}`, pbx }))
  const initialId = options.find(option => option.pbx.id === currentPbxId)?.id
  const { activeId, highlightedId, onKeyDown } = useActiveOption({ options, initialId, onSelect })
  return (
    <div className={styles.picker}>
      <p className={styles.count}>
        {t('pbxPicker.count', { count: page.count, defaultValue: '{{count}} PBXs' })}
      </p>
      <div
        ref={list}
        className={styles.list}
        role="listbox"
        tabIndex={0}
        aria-labelledby={listLabelledBy}
        aria-label={listLabelledBy ? undefined : t('pbxPicker.allPbxs', 'All PBXs')}
        aria-activedescendant={activeId}
        onKeyDown={onKeyDown}
      >
        {options.map(({ id, pbx }) => (
          <PbxOption
            key={id}
            id={id}
            pbx={pbx}
            isCurrent={pbx.id === currentPbxId}
            isHighlighted={id === highlightedId}
            isSelfRevealing
            onSelect={onSelect}
          />
        ))}
        {options.length === 0 && (
          <p className={styles.message}>{t('pbxPicker.noResults', 'No PBXs found')}</p>
        )}
      </div>
    </div>
  )
}
