import { SvgImage, type SvgImageProps } from './svg-image'

/** The icon of the API documentation: a page with a command prompt. */
export default function IconSwagger(properties: SvgImageProps) {
  return (
    <SvgImage viewBox="0 0 32 32" width="800px" height="800px" {...properties}>
      <g stroke="currentColor" strokeWidth={2.5} strokeLinecap="round" strokeLinejoin="round">
        <path d="M6 3.5H20L27 10.5V28.5H6Z" />
        <path d="M11.5 13.5 15 17 11.5 20.5M17.5 21.5H21.5" />
      </g>
    </SvgImage>
  )
}
