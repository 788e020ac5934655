/** The first part of the address that is shown, by which the app's areas are told apart: `/faxes`. */
export function getCurrentRouteRoot(): string {
  return `/${window.location.pathname.split('/')[1] ?? ''}`
}
