/** The bar above the navigation and the page. */
export function TopBanner() {
  return null
}
