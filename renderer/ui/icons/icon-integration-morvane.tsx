import { Artwork, type ArtworkProps } from './artwork'

export default function IconIntegrationMorvane(properties: ArtworkProps) {
  return (
    <Artwork viewBox="0 0 24 22" width={24} height={22} {...properties}>
      {/* An inner picture cuts off what leaves its area. */}
      <svg width={24} height={21.3763} aria-hidden>
        <path
          fill="#5b3fa8"
          d="M0 21.3763V9A6 6 0 0 1 12 9 6 6 0 0 1 24 9V21.3763H18.5V9A.5.5 0 0 0 17.5 9V21.3763H6.5V9A.5.5 0 0 0 5.5 9V21.3763Z"
        />
      </svg>
    </Artwork>
  )
}
