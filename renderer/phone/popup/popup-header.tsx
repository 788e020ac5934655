/*
 * Shows the logo and the buttons that minimize or dismiss the popup. Dismissing clears the waiting
 * texts and hides the window, unless examples were mixed with real texts: then only the examples
 * go. Examples are also removed whenever the page becomes hidden. The calls and texts are shared
 * variables, while the minimized state comes from the parent.
 */
import { Maximize2, Minus, X } from 'lucide-react'
import { useEffect, useEffectEvent } from 'react'
import { useTranslation } from 'react-i18next'
import { usePopupCallActions } from '@/core/desktop/popup-call-actions'
import { usePopupWindow } from '@/core/desktop/popup-window'
import { useSharedVariable } from '@/core/desktop/shared-variables'
import { useHasPartnerBranding, usePopupLogo } from '@/ui/branding/use-partner-branding'
import { IconButton, IconButtonVariant } from '@/ui/button/icon-button'
import styles from './popup-header.module.css'

interface PopupHeaderProps {
  /** The number of waiting calls and texts. */
  meta: { calls: number; texts: number }
  isMinimized: boolean
  toggleMinimize: () => Promise<void>
}

/** The header of the popup. It is the only visible part when the popup is minimized. */
export function PopupHeader({ meta, isMinimized, toggleMinimize }: PopupHeaderProps) {
  const { t } = useTranslation()
  const { hidePopupWindow } = usePopupWindow()
  const { dismissCall } = usePopupCallActions()
  const [calls] = useSharedVariable('CallList', [])
  const [texts, setTexts] = useSharedVariable('MessageQueue', [])
  const [, setHybridCallState] = useSharedVariable('HybridCallState', {})
  const realTexts = texts.filter(text => !text.isExample)
  // Dismisses example calls one by one, but replaces the list of texts as a whole, and only if it
  // contains an example.
  const removeExample = () => {
    for (const call of calls) if (call.isExample) dismissCall(call.callUuid)
    if (realTexts.length < texts.length) setTexts(realTexts)
  }
  // The popup can also be closed with the system's keyboard shortcuts.
  const handleVisibility = useEffectEvent(() => document.visibilityState === 'hidden' && removeExample())
  // The listener is added once. The effect event lets it see the current calls and texts, where a
  // plain function would keep those of the first render.
  useEffect(() => {
    const abortController = new AbortController()
    document.addEventListener('visibilitychange', () => handleVisibility(), {
      signal: abortController.signal,
    })
    return () => abortController.abort()
  }, [])
  // With two real texts and one example, the first click removes the example and the popup stays
  // open. The next click finds two of two real texts, clears them and hides the popup. With
  // examples only, one click is enough.
  const dismiss = () => {
    // The counts compared below are still those of this render, so they show whether there were
    // examples before this call.
    removeExample()
    // Real texts that waited before the examples were shown must stay.
    if (realTexts.length > 0 && realTexts.length < texts.length) return
    setTexts([])
    setHybridCallState({})
    hidePopupWindow()
  }
  // The label names what a click will do, not the current state.
  const toggleLabel = t(isMinimized ? 'popup.header.expand' : 'popup.header.minimize')
  return (
    <header className={styles.header}>
      <PopupLogo isEmpty={meta.calls + meta.texts === 0} />
      <IconButton
        className={styles.button}
        variant={IconButtonVariant.Default_000}
        size="sm"
        actionIcon={isMinimized ? Maximize2 : Minus}
        ariaLabel={toggleLabel}
        onClick={toggleMinimize}
      />
      <IconButton
        className={styles.button}
        variant={IconButtonVariant.Default_000}
        size="sm"
        actionIcon={X}
        ariaLabel={t('popup.header.dismiss')}
        onClick={dismiss}
      />
    </header>
  )
}

/** Shows the logo, which opens the main window. A partner's logo is not a button. */
function PopupLogo({ isEmpty }: { isEmpty: boolean }) {
  const Logo = usePopupLogo()
  const { focusMainWindow } = usePopupCallActions()
  const { hidePopupWindow } = usePopupWindow()
  const logo = <Logo className={styles.logo} />
  // This hook runs on each render, since the only early return comes after it. Hooks added further
  // down would break the fixed order that React needs.
  if (useHasPartnerBranding()) return <div className={styles.brand}>{logo}</div>
  const openMainWindow = () => {
    focusMainWindow()
    // With calls or texts still waiting, the popup stays open beside the main window.
    if (isEmpty) hidePopupWindow()
  }
  return (
    <button type="button" className={styles.brand} onClick={openMainWindow}>
      {logo}
    </button>
  )
}
