import type { SVGProps } from 'react'

export interface SvgImageProps extends SVGProps<SVGSVGElement> {
  /** The accessible name. An image without one is hidden from screen readers. */
  title?: string
}

/** The root element of the icons, logos and flags that are not from lucide. */
export function SvgImage({ title, children, ...properties }: SvgImageProps) {
  const isNamed = Boolean(title || properties['aria-label'] || properties['aria-labelledby'])
  return (
    // biome-ignore lint/a11y/noSvgWithoutTitle: an image without a name is hidden from screen readers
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
