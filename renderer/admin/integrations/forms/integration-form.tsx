import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'
import { useNavigate } from 'react-router'
import { showApiErrorToast } from '@/core/announcements/api-error-toast'
import { showSuccessToast } from '@/core/announcements/toasts'
import { AppRoute } from '@/core/page/app-route'
import type { Integration } from '@/core/service/integrations'
import { appI18n } from '@/core/texts/app-i18n'
import { FormPage, type FormPageProps } from '@/ui/form-page/form-page'
import styles from './integration-form.module.css'

export interface IntegrationFormProps {
  pbxId: number
  integration: Integration
  title: string
  description: string
}

interface IntegrationFormLayoutProps
  extends Pick<FormPageProps, 'form' | 'title' | 'saveLabel' | 'obstacles'> {
  description: string
  children: ReactNode
}

/** The frame of all integration forms. The page stays open after saving. */
export function IntegrationFormLayout({ description, children, ...properties }: IntegrationFormLayoutProps) {
  const { t } = useTranslation()
  const navigate = useNavigate()
  return (
    <FormPage
      {...properties}
      cancelLabel={t('webhooks.authKeys.confirmCancel')}
      onCancel={() => navigate(AppRoute.INTEGRATIONS)}
    >
      {description && <p className={styles.description}>{description}</p>}
      {children}
    </FormPage>
  )
}

/** Waits for a save and shows a toast with its result. Rejects if the save failed. */
export async function showSaveResultToast(saving: Promise<unknown>): Promise<void> {
  try {
    await saving
    showSuccessToast({ message: appI18n.t('webhooks.common.saved') })
  } catch (failure) {
    showApiErrorToast(failure, { title: appI18n.t('webhooks.common.failedToSave') })
    throw failure
  }
}
