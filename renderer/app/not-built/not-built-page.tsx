// Stands in for every screen that is still to come.
import { useLocation } from 'react-router'

export function NotBuiltPage() {
  const { pathname } = useLocation()
  return (
    <main>
      <h1>Not built yet</h1>
      <p>{pathname}</p>
    </main>
  )
}
