import { TriangleAlert } from 'lucide-react'
import { useEffect, useEffectEvent, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { CloseButton } from '@/ui/button/close-button'
import { AlertBanner } from '@/ui/text/alert-banner'
import styles from './snippet-error-banner.module.css'

const DURATION_MS = 7_000

interface SnippetErrorBannerProps {
  message: string
  /** The field that gets the focus if the banner disappears while it has the focus. */
  fieldId: string
}

/** Explains why the snippet below was opened again. */
export function SnippetErrorBanner({ message, fieldId }: SnippetErrorBannerProps) {
  const { t } = useTranslation()
  const [isShown, setIsShown] = useState(true)
  const closeButton = useRef<HTMLButtonElement>(null)
  const hide = useEffectEvent(() => {
    if (document.activeElement === closeButton.current) document.getElementById(fieldId)?.focus()
    setIsShown(false)
  })
  useEffect(() => {
    const timer = setTimeout(hide, DURATION_MS)
    return () => clearTimeout(timer)
  }, [])
  return (
    isShown && (
      <div className={styles.banner}>
        <AlertBanner role="alert" icon={<TriangleAlert size={16} aria-hidden />}>
          {message}
        </AlertBanner>
        <CloseButton
          ref={closeButton}
          className={styles.close}
          aria-label={t('snippetsSettings.dismissError')}
          onClick={() => {
            document.getElementById(fieldId)?.focus()
            setIsShown(false)
          }}
        />
      </div>
    )
  )
}
