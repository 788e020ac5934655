// Stands in for every screen that is still to come.
import { useLocation } from 'react-router'
import { EmptyState } from '@/ui/placeholder/empty-state'

export function NotBuiltPage() {
  const { pathname } = useLocation()
  return <EmptyState title="Not built yet" description={pathname} />
}
