import type { ServiceContext } from '../record-types'
import { defineRoutes } from '../route-table'

export default function signInRoutes({ accounts }: ServiceContext) {
  return {
    routes: defineRoutes({
      'POST /api/token/': {
        withoutToken: ({ text }) => accounts.checkPassword(text('username'), text('password')),
      },
      'POST /api/token/refresh/': {
        withoutToken: ({ text }) => accounts.refresh(text('refresh')),
      },
    }),
  }
}
