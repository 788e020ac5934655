// The whole content of the call popup. It has no calls of its own: it draws what the main window shares.
import { useTranslation } from 'react-i18next'
import { usePopupMinimize } from '@/core/desktop/popup-window'
import { useSharedVariable } from '@/core/desktop/shared-variables'
import { useWindowSize } from '@/core/page/window-size'
import { getBridge } from '@/core/platform/platform'
import { useDoNotDisturb } from '@/core/settings/do-not-disturb'
import { appI18n } from '@/core/texts/app-i18n'
import { useHasPartnerBranding } from '@/ui/branding/use-partner-branding'
import { popup } from '../../locales/en.json'
import { PopupHeader } from './popup/popup-header'
import styles from './popup/popup-page.module.css'
import { PopupRingtone } from './popup/popup-ringtone'
import { isShownInPopup } from './popup/shown-calls'

/** The popup starts without the whole table: the English texts of its own travel with it. */
export const popupTexts = { popup }

appI18n.addResourceBundle('en', 'translation', popupTexts, true)

export function PopupPage() {
  const { t } = useTranslation()
  const [callList] = useSharedVariable('CallList', [])
  const [texts] = useSharedVariable('MessageQueue', [])
  const isUndisturbed = useDoNotDisturb()
  const calls = callList.filter(call => isShownInPopup(call, isUndisturbed))
  const { isMinimized, toggleMinimize } = usePopupMinimize()
  // The height of the header alone is none to come back to.
  useWindowSize(size => isMinimized || getBridge()?.send('save-popup-dimensions', size))
  return (
    <div className={styles.page}>
      <PopupHeader meta={{ calls: calls.length, texts: texts.length }} {...{ isMinimized, toggleMinimize }} />
      <main className={styles.list} />
      <PopupRingtone calls={calls} />
      {!useHasPartnerBranding() && (
        <footer className={styles.footer}>{t('popup.footer.poweredByVantri')}</footer>
      )}
    </div>
  )
}
