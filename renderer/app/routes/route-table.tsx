// Every address of the main window. A screen that can fail has its own error page, so that the frame around it
// stays in use.
import type { ComponentType } from 'react'
import { Navigate, type RouteObject, redirect } from 'react-router'
import { AppRoute } from '@/core/page/app-route'
import { NotBuiltPage } from '../not-built/not-built-page'
import { ForgotPasswordPage } from '../password-reset/forgot-password-page'
import { ResetPasswordPage } from '../password-reset/reset-password-page'
import { ResetPasswordTokenPage } from '../password-reset/reset-password-token-page'
import { LoginPage } from '../sign-in/login-page'
import { StartingScreen } from '../start/starting-screen'
import { IndexRedirect } from './index-redirect'
import { movedFromAdmin, movedFromSettings, movedToAdmin } from './moved-addresses'
import { requireAuthLoader } from './require-auth'
import { ResourceErrorBoundary } from './resource-error-boundary'
import { RouteLoadingFallback } from './route-loading-fallback'

const loadPbxChoice = () => import('../pbx-choice/select-pbx-page')
const loadSignedInRoot = () => import('./signed-in-root')

/** Fetches what follows the sign-in, while the user is still typing. */
export async function prefetchScreens(): Promise<void> {
  await Promise.all([loadPbxChoice(), loadSignedInRoot()])
}

const errorPage = { errorElement: <ResourceErrorBoundary /> }
const notBuilt = { element: <NotBuiltPage />, ...errorPage }

type HotelRoutes = typeof import('../hotels/hotel-routes')

function hotelPage(path: string, choose: (pages: HotelRoutes) => ComponentType): RouteObject {
  const lazy = async () => ({ Component: choose(await import('../hotels/hotel-routes')) })
  return { path, lazy, ...errorPage }
}

const signedInRoutes: RouteObject[] = [
  { index: true, element: <IndexRedirect />, ...errorPage },
  { path: 'calls/*', ...notBuilt, children: [{ path: ':callId', ...notBuilt }] },
  { path: 'missed-calls/*', ...notBuilt },
  { path: 'voicemails/*', ...notBuilt, children: [{ path: ':voicemailId', ...notBuilt }] },
  { path: 'messaging/*', ...notBuilt },
  { path: 'faxes/*', ...notBuilt, children: [{ path: ':faxId', ...notBuilt }] },
  { path: 'contacts/*', ...notBuilt, children: [{ path: ':contactId', ...notBuilt }] },
  { path: 'call-analytics/*', ...notBuilt },
  {
    path: 'web-phone/*',
    lazy: async () => ({ Component: (await import('@/phone/web-phone-page')).WebPhonePage }),
    ...errorPage,
  },
  {
    path: 'reporting',
    ...notBuilt,
    children: [
      { index: true, element: <NotBuiltPage /> },
      { path: 'agent-status', ...notBuilt },
      { path: 'event-log', ...notBuilt },
      { path: 'queue-dashboard', ...notBuilt },
      { path: 'inbound-answer-rate', ...notBuilt },
      { path: 'number-comparison', ...notBuilt },
      { path: 'extension-comparison', ...notBuilt },
    ],
  },
  { path: 'settings/*', ...notBuilt, children: [...movedFromSettings, { path: ':setting', ...notBuilt }] },
  {
    lazy: async () => ({ Component: (await import('../hotels/hotels-page-frame')).HotelsPageFrame }),
    ...errorPage,
    children: [
      hotelPage('hotels', pages => pages.HotelsDashboardRoute),
      hotelPage('hotels/settings', pages => pages.HotelSettingsRoute),
      hotelPage('hotels/wakeup', pages => pages.HotelsWakeupRoute),
      hotelPage('hotels/wakeup-history', pages => pages.HotelsWakeupHistoryRoute),
    ],
  },
  { path: 'status', ...notBuilt },
  { path: 'status/advanced', ...notBuilt },
  { path: 'admin/*', ...notBuilt },
  { path: 'schedules/:id?', element: <NotBuiltPage /> },
  ...movedToAdmin,
  ...movedFromAdmin,
]

// The gallery of components. The bare constant lets the bundler leave it out of a release.
const kitRoutes: RouteObject[] =
  __BUILD_ENVIRONMENT__ === 'production'
    ? []
    : [
        {
          path: '/kit/:family?',
          lazy: async () => ({ Component: (await import('../kit/kit-page')).KitPage }),
          hydrateFallbackElement: <StartingScreen />,
          ...errorPage,
        },
      ]

const publicRoutes: RouteObject[] = [
  { path: AppRoute.LOGIN, element: <LoginPage />, ...errorPage },
  {
    path: AppRoute.SELECT_PBX,
    lazy: async () => ({ Component: (await loadPbxChoice()).SelectPbxPage }),
    hydrateFallbackElement: <StartingScreen />,
    ...errorPage,
  },
  { path: AppRoute.FORGOT_PASSWORD, element: <ForgotPasswordPage />, ...errorPage },
  { path: AppRoute.RESET_PASSWORD, element: <ResetPasswordPage />, ...errorPage },
  { path: AppRoute.RESET_PASSWORD_TOKEN, element: <ResetPasswordTokenPage />, ...errorPage },
  {
    path: AppRoute.OPEN_APP,
    lazy: async () => ({ Component: (await import('../links/open-app-page')).OpenAppPage }),
    hydrateFallbackElement: <StartingScreen />,
    ...errorPage,
  },
  {
    path: AppRoute.OPENED_IN_DESKTOP,
    lazy: async () => ({ Component: (await import('../links/opened-in-desktop-page')).OpenedInDesktopPage }),
    hydrateFallbackElement: <StartingScreen />,
    ...errorPage,
  },
  ...[AppRoute.SECURE_FAX, AppRoute.SECURE_FAX_LEGACY].map(path => ({
    path,
    lazy: async () => ({ Component: (await import('../secure-fax/secure-fax-page')).SecureFaxPage }),
    hydrateFallbackElement: <StartingScreen />,
    ...errorPage,
  })),
  { path: '/desktop-update', loader: () => redirect(`${AppRoute.OPEN_APP}?to=updates`) },
  {
    path: AppRoute.ICONS,
    lazy: async () => ({ Component: (await import('../icons/icons-page')).IconsPage }),
    hydrateFallbackElement: <RouteLoadingFallback />,
    ...errorPage,
  },
  {
    path: '/popup',
    lazy: async () => ({ Component: (await import('@/phone/popup-page')).PopupPage }),
    hydrateFallbackElement: <StartingScreen />,
    ...errorPage,
  },
  { path: '/popup-dev', loader: () => redirect('/popup?dev=true') },
  ...kitRoutes,
  { path: '*', element: <Navigate to={AppRoute.HOME} replace /> },
]

export const routeTable: RouteObject[] = [
  {
    path: AppRoute.HOME,
    loader: requireAuthLoader,
    lazy: async () => ({ Component: (await loadSignedInRoot()).SignedInRoot }),
    hydrateFallbackElement: <StartingScreen />,
    ...errorPage,
    children: signedInRoutes,
  },
  ...publicRoutes,
]
