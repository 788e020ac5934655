/** The strip above everything else, for what users must know now. */
export function BannerStack() {
  return null
}
