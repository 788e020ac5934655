import { Artwork, type ArtworkProps } from './artwork'

export default function IconIntegrationTiblen(properties: ArtworkProps) {
  return (
    <Artwork viewBox="0 0 18 26" width={18} height={26} {...properties}>
      <path
        fill="#e2571e"
        d="M1 1H17V6.5H11.75V18.5C11.75 19.9 12.6 20.5 14 20.5H16V25H12.5C8.6 25 6.25 22.7 6.25 19V6.5H1Z"
      />
    </Artwork>
  )
}
