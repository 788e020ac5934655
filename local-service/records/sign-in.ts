import type { ServiceContext } from '../record-types'
import { defineRoutes } from '../route-table'

export default function signIn({ people }: ServiceContext) {
  return {
    routes: defineRoutes({
      'POST /api/token/': {
        withoutToken: ({ text }) => people.checkPassword(text('username'), text('password')),
      },
      'POST /api/token/refresh/': {
        withoutToken: ({ text }) => people.refresh(text('refresh')),
      },
    }),
  }
}
