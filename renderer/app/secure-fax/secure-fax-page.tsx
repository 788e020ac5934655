import '@/core/texts/all-texts'
import { type ReactNode, useEffect, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useParams } from 'react-router'
import { openInNewTab } from '@/core/page/new-tab'
import { downloadBlob } from '@/core/page/save-file'
import { ButtonVariant, VantriButton } from '@/ui/button/vantri-button'
import IconVantriLogo from '@/ui/icons/icon-vantri-logo'
import { PdfViewer } from '@/ui/pdf/pdf-viewer'
import { classNames } from '@/ui/theme/class-names'
import { Toasters } from '@/ui/toast/toasters'
import { SecureFaxDetails } from './fax-details'
import { SecureFaxPasswordForm } from './password-form'
import styles from './secure-fax-page.module.css'
import { useSecureFax } from './use-secure-fax'

const FILE_NAME = 'secure-fax.pdf'

/** Opened by a link to a received fax. The recipient needs the password of the extension, but no account. */
export function SecureFaxPage() {
  const { t } = useTranslation()
  const { token } = useParams()
  const { state, check, submitPassword, retryPreview, tryAnotherPassword } = useSecureFax(token)
  const previewUrl = useObjectUrl(state.phase === 'download_ready' ? state.preview : undefined)

  switch (state.phase) {
    case 'checking_status':
      return (
        <View title={t('secureFaxPage.loading.title')} description={t('secureFaxPage.loading.description')} />
      )
    case 'status_invalid':
      return (
        <View
          title={t(`secureFaxPage.status.${state.status}.title`)}
          description={t(`secureFaxPage.status.${state.status}.description`)}
        >
          <VantriButton onClick={check}>{t('secureFaxPage.status.actions.checkAgain')}</VantriButton>
        </View>
      )
    case 'awaiting_password':
    case 'submitting_password':
      return (
        <View title={t('secureFaxPage.password.title')} description={t('secureFaxPage.password.description')}>
          <SecureFaxPasswordForm
            passwordError={state.phase === 'awaiting_password' ? state.passwordError : undefined}
            isSubmitting={state.phase === 'submitting_password'}
            onSubmit={submitPassword}
          />
        </View>
      )
    case 'download_ready':
      return (
        <View
          isWide
          title={t('secureFaxPage.download.title')}
          description={t('secureFaxPage.download.description')}
        >
          <SecureFaxDetails fax={state.fax} />
          <div className={styles.preview}>
            {previewUrl && <PdfViewer file={previewUrl} filename={FILE_NAME} />}
          </div>
          <Actions
            primary={t('secureFaxPage.download.actions.download')}
            onPrimary={() => downloadBlob(state.preview, FILE_NAME)}
            onOpenInTab={() => openInNewTab(previewUrl)}
            onTryAnotherPassword={tryAnotherPassword}
          />
        </View>
      )
    case 'download_fetch_error':
      return (
        <View
          isWide
          title={t('secureFaxPage.download.fetchError.title')}
          description={t('secureFaxPage.download.fetchError.description')}
        >
          <p role="alert" className={styles.error}>
            {state.message || t('secureFaxPage.download.fetchError.generic')}
          </p>
          <div className={styles.narrow}>
            <SecureFaxDetails fax={state.fax} />
          </div>
          <Actions
            primary={t('secureFaxPage.download.fetchError.retryPreview')}
            onPrimary={() => retryPreview(state.fax)}
            onOpenInTab={() => openInNewTab(state.fax.downloadUrl)}
            onTryAnotherPassword={tryAnotherPassword}
          />
        </View>
      )
  }
}

interface ViewProps {
  title: string
  description: string
  isWide?: boolean
  children?: ReactNode
}

function View({ title, description, isWide = false, children }: ViewProps) {
  const { t } = useTranslation()
  const heading = useRef<HTMLHeadingElement>(null)
  // The previous view may have contained the focused element.
  // biome-ignore lint/correctness/useExhaustiveDependencies: each view has its own title.
  useEffect(() => {
    if (document.activeElement === document.body) heading.current?.focus()
  }, [title])
  return (
    <main className={styles.page}>
      <section className={classNames(styles.panel, isWide && styles.wide)}>
        <IconVantriLogo
          color="var(--brand-solid)"
          title={t('secureFaxPage.logoAlt')}
          className={styles.logo}
        />
        <h1 ref={heading} tabIndex={-1} className={styles.title}>
          {title}
        </h1>
        <p>{description}</p>
        {children}
      </section>
      <Toasters />
    </main>
  )
}

interface ActionsProps {
  primary: string
  onPrimary: () => void
  onOpenInTab: () => void
  onTryAnotherPassword: () => void
}

function Actions({ primary, onPrimary, onOpenInTab, onTryAnotherPassword }: ActionsProps) {
  const { t } = useTranslation()
  return (
    <div className={styles.actions}>
      <VantriButton onClick={onPrimary}>{primary}</VantriButton>
      <VantriButton variant={ButtonVariant.Default_200} onClick={onOpenInTab}>
        {t('secureFaxPage.download.actions.openInNewTab')}
      </VantriButton>
      <VantriButton variant={ButtonVariant.Default_100} onClick={onTryAnotherPassword}>
        {t('secureFaxPage.download.actions.tryAnotherPassword')}
      </VantriButton>
    </div>
  )
}

/** Returns an object URL for the file, and revokes it when the file changes or the page closes. */
function useObjectUrl(file: Blob | undefined): string | undefined {
  const [url, setUrl] = useState<string>()
  useEffect(() => {
    if (!file) return
    const created = URL.createObjectURL(file)
    setUrl(created)
    return () => {
      URL.revokeObjectURL(created)
      setUrl(undefined)
    }
  }, [file])
  return url
}
