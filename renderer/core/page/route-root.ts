/** Returns the first segment of the current path, such as `/faxes`, which identifies the area of the app. */
export function getCurrentRouteRoot(): string {
  return `/${window.location.pathname.split('/')[1] ?? ''}`
}
