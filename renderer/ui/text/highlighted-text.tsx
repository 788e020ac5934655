import type { ComponentProps, CSSProperties } from 'react'
import { splitTextByMatches } from './highlight'
import styles from './highlighted-text.module.css'

interface HighlightedTextProps extends ComponentProps<'span'> {
  query: string | string[]
  /** Characters that may occur inside a match, such as the hyphens of a phone number. */
  permutationFilters?: string[]
  highlightStylesOverride?: CSSProperties
  children: string
}

export function HighlightedText({
  query,
  permutationFilters,
  highlightStylesOverride,
  children,
  ...attributes
}: HighlightedTextProps) {
  let position = 0
  return (
    <span {...attributes}>
      {splitTextByMatches(children, [query].flat(), permutationFilters).map(({ text, isMatch }) => {
        const key = position
        position += text.length
        if (!isMatch) return text
        return (
          <mark key={key} className={styles.match} style={highlightStylesOverride}>
            {text}
          </mark>
        )
      })}
    </span>
  )
}
