/*
 * Draws a button with the name of the current PBX, which opens a popup with the picker. The picker
 * passes the choice to the handler from `usePbxSwitcher`, which is also given the function that
 * closes the popup. Whether the popup is open is state of this component, and the picker exists
 * only while it is.
 */
import { Building2, ChevronDown, ChevronUp } from 'lucide-react'
import { useId, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useIsNarrow } from '@/core/page/window-size'
import { useCanSwitchPbx } from '@/core/records/user-pbxes'
import { MenuPlacement, Popup } from '@/ui/menu/popup'
import { PbxPicker } from '../pbx-choice/pbx-picker'
import styles from './pbx-header-switcher.module.css'
import { usePbxSwitcher } from './use-pbx-switcher'

/** Shows the current PBX, and lets the user switch to another. */
export function PbxHeaderSwitcher() {
  const { t } = useTranslation()
  const headingId = useId()
  const trigger = useRef<HTMLButtonElement>(null)
  const [isOpen, setIsOpen] = useState(false)
  const close = () => {
    // The focused element can vanish with the popup, so the focus goes back to the button. When
    // the popup closes itself for a reason other than Escape, this function is not used, and the
    // focus stays where the user has put it.
    trigger.current?.focus()
    setIsOpen(false)
  }
  const { currentPbx, handleSelect } = usePbxSwitcher(close)
  const isNarrow = useIsNarrow()
  const canSwitch = useCanSwitchPbx()
  // This return stands below the hooks because React needs them to be called in the same order
  // each time.
  if (!canSwitch || !currentPbx) return null
  const Chevron = isOpen ? ChevronUp : ChevronDown
  return (
    <>
      <button
        ref={trigger}
        type="button"
        className={styles.trigger}
        aria-haspopup="dialog"
        aria-expanded={isOpen}
        onClick={() => setIsOpen(!isOpen)}
      >
        <span className="visually-hidden">{t('pbxHeaderSwitcher.ariaLabel')}</span>
        <Building2 size={16} aria-hidden />
        <span className={isNarrow ? 'visually-hidden' : styles.name}>{currentPbx.name}</span>
        <Chevron size={16} aria-hidden />
      </button>
      {isOpen && (
        <Popup
          anchorRef={trigger}
          placement={MenuPlacement.BottomRight}
          width="min(20rem, 100vw - 1rem)"
          onClose={reason => (reason === 'escape' ? close() : setIsOpen(false))}
        >
          <div role="dialog" aria-labelledby={headingId} className={styles.content}>
            <h2 id={headingId} className={styles.heading}>
              {t('pbxHeaderSwitcher.selectPbx')}
            </h2>
            <PbxPicker currentPbxId={currentPbx.id} listLabelledBy={headingId} onSelect={handleSelect} />
          </div>
        </Popup>
      )}
    </>
  )
}
