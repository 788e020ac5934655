import { Navigate, type RouteObject } from 'react-router'
import { AppRoute } from '@/core/page/app-route'
import { NotBuiltPage } from '../not-built/not-built-page'

export const routeTable: RouteObject[] = [
  { path: AppRoute.HOME, element: <NotBuiltPage /> },
  { path: AppRoute.LOGIN, element: <NotBuiltPage /> },
  { path: AppRoute.SELECT_PBX, element: <NotBuiltPage /> },
  { path: '*', element: <Navigate to={AppRoute.HOME} replace /> },
]
