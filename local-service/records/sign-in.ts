import type { Surroundings } from '../kind'
import { defineRoutes } from '../route-table'

export default function signIn({ people }: Surroundings) {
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
