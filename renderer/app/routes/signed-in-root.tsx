// The signed-in part begins here: what it alone needs is loaded with this file.
import '@/core/texts/all-texts'
import { Outlet } from 'react-router'

export function SignedInRoot() {
  return <Outlet />
}
