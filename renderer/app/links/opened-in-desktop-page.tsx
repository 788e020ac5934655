// Replaces a page in the browser that was opened in the desktop app.
import '@/core/texts/all-texts'
import { useAtom } from 'jotai'
import { Trans, useTranslation } from 'react-i18next'
import { Link, Navigate, useNavigate, useSearchParams } from 'react-router'
import {
  DesktopLinkMode,
  desktopLinkPreferenceAtom,
  getDesktopLinkMode,
  launchAppLink,
  toAppLink,
} from '@/core/desktop/app-links'
import { isDesktopApp } from '@/core/platform/platform'
import { useDesktopAppName } from '@/ui/branding/use-partner-branding'
import { ButtonVariant, VantriButton } from '@/ui/button/vantri-button'
import { sanitizeAppPath } from './app-path'
import { DesktopAppOpenedLayout } from './desktop-app-opened-layout'
import { markDesktopHandoff } from './desktop-handoff'

export function OpenedInDesktopPage() {
  const [search] = useSearchParams()
  // Anyone can edit the query, so the path is sanitized again although `handleDesktopHandoff`
  // writes a sanitized one. A missing `to` gives `/`, and so does a rejected one such as
  // `/calls/a(b)`.
  const target = sanitizeAppPath(search.get('to') ?? '') ?? '/'
  // `replace` keeps this page out of the history, so going back doesn't redirect the user again.
  return isDesktopApp() ? <Navigate to={target} replace /> : <OpenedInDesktopMessage target={target} />
}

function OpenedInDesktopMessage({ target }: { target: string }) {
  const { t } = useTranslation()
  const navigate = useNavigate()
  const appName = useDesktopAppName()
  // Subscribes to the preference, so the button to stop disappears as soon as the mode is no
  // longer `Always`.
  const [preference, setPreference] = useAtom(desktopLinkPreferenceAtom)
  const continueInBrowser = () => {
    // The tab has no mark yet if this page was opened directly, without a handoff. With it, later
    // addresses typed in this tab stay in the browser.
    markDesktopHandoff()
    navigate(target, { replace: true })
  }
  // The mark covers only this tab, while the preference also decides for others. Setting it
  // replaces the whole object, so its other fields are dropped.
  const stopOpening = () => {
    setPreference({ mode: DesktopLinkMode.Ask })
    continueInBrowser()
  }
  // The link to the settings in the footer marks the tab as well, since it also means going on in
  // the browser. `Trans` puts it where the translated text has `settingsLink`.
  return (
    <DesktopAppOpenedLayout
      title={t('openedInDesktop.title')}
      footer={
        <Trans
          t={t}
          i18nKey="openedInDesktop.settingsHint"
          components={{
            settingsLink: <Link to="/settings/profile#desktop-app" onClick={markDesktopHandoff} />,
          }}
        />
      }
    >
      <p>{t('openedInDesktop.subtitle', { appName })}</p>
      <VantriButton onClick={continueInBrowser}>{t('openedInDesktop.continueInBrowser')}</VantriButton>
      <VantriButton variant={ButtonVariant.Default_200} onClick={() => launchAppLink(toAppLink(target))}>
        {t('openedInDesktop.tryAgain')}
      </VantriButton>
      {getDesktopLinkMode(preference) === DesktopLinkMode.Always && (
        <VantriButton variant={ButtonVariant.Default_100} onClick={stopOpening}>
          {t('openedInDesktop.stopOpeningInDesktop')}
        </VantriButton>
      )}
    </DesktopAppOpenedLayout>
  )
}
