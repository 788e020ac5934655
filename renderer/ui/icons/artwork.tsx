import type { SVGProps } from 'react'

export interface ArtworkProps extends SVGProps<SVGSVGElement> {
  /** Names the picture; without a name it is decoration. */
  title?: string
}

/** What every drawing of our own shares: the caller's properties win over the drawing's defaults. */
export function Artwork({ title, children, ...properties }: ArtworkProps) {
  const isNamed = Boolean(title || properties['aria-label'] || properties['aria-labelledby'])
  return (
    // biome-ignore lint/a11y/noSvgWithoutTitle: a drawing without a name is hidden from screen readers
    <svg
      xmlns="http://www.w3.org/2000/svg"
      fill="none"
      {...(isNamed ? { role: 'img' } : { 'aria-hidden': true })}
      {...properties}
    >
      {title && <title>{title}</title>}
      {children}
    </svg>
  )
}
