import { lazy, Suspense } from 'react'
import type { MarkdownProps } from './markdown'

const loadMarkdown = () => import('./markdown')

/** Loads the library and renders the Markdown. If loading fails, this shows the source, which is still readable. */
const Rendered = lazy(() =>
  loadMarkdown().then(
    ({ Markdown }) => ({ default: Markdown }),
    () => ({ default: MarkdownSource }),
  ),
)

function MarkdownSource({ children }: MarkdownProps) {
  return <p>{children}</p>
}

/** Renders Markdown from other people. `markdown.tsx` restricts what it can contain. */
export function LazyMarkdown(props: MarkdownProps) {
  return (
    <Suspense>
      <Rendered {...props} />
    </Suspense>
  )
}

/** Returns the visible text of the Markdown in one line, or the Markdown itself if the library can't be loaded. */
export async function markdownToPlainText(markdown: string): Promise<string> {
  return loadMarkdown().then(
    ({ renderMarkdownAsPlainText }) => renderMarkdownAsPlainText(markdown),
    () => markdown,
  )
}
