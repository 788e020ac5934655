import { lazy, Suspense } from 'react'
import type { MarkdownProps } from './markdown'

const loadMarkdown = () => import('./markdown')

/** When its library cannot be fetched, the text stands as it was written: that reads well enough. */
const Rendered = lazy(() =>
  loadMarkdown().then(
    ({ Markdown }) => ({ default: Markdown }),
    () => ({ default: AsWritten }),
  ),
)

function AsWritten({ children }: MarkdownProps) {
  return <p>{children}</p>
}

/** Draws Markdown from outside; see `markdown.tsx` for what it may say. */
export function MarkdownText(props: MarkdownProps) {
  return (
    <Suspense>
      <Rendered {...props} />
    </Suspense>
  )
}

/** What a reader would see of it, in one line. */
export async function markdownToPlainText(markdown: string): Promise<string> {
  return loadMarkdown().then(
    ({ readPlainText }) => readPlainText(markdown),
    () => markdown,
  )
}
