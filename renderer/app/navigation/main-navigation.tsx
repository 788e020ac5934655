export function MainNavigation() {
  return null
}
