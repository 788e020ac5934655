/*
 * Gives the password reset pages their common frame, a card inside the login layout, and a link
 * back to the login page that they place among their own content.
 */
import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'
import { Link } from 'react-router'
import { AppRoute } from '@/core/page/app-route'
import { AuthCard, AuthCardContent } from '../sign-in-frame/auth-card'
import { LoginLayout } from '../sign-in-frame/login-layout'

export function PasswordResetLayout({ children }: { children: ReactNode }) {
  return (
    <LoginLayout>
      <AuthCard>
        <AuthCardContent>{children}</AuthCardContent>
      </AuthCard>
    </LoginLayout>
  )
}

export function BackToLoginLink() {
  const { t } = useTranslation()
  return <Link to={AppRoute.LOGIN}>{t('common.backToLogin')}</Link>
}
