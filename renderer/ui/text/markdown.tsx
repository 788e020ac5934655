// Renders Markdown from other people. HTML in it is shown as text, and links only lead to the web and to pages of the
// app. The library is large, so pages import `lazy-markdown.tsx`, which loads this file when it is needed.
import { compiler, type MarkdownToJSX } from 'markdown-to-jsx/react'
import { Fragment, isValidElement, type ReactNode } from 'react'
import { Link } from 'react-router'
import { isAppPath, isHttpUrl } from '@/core/page/link-target'
import styles from './markdown.module.css'

const OPTIONS: MarkdownToJSX.Options = {
  disableParsingRawHTML: true,
  disableFrontmatter: true,
  forceBlock: true,
  wrapper: Fragment,
  overrides: {
    a: SafeLink,
    img: ({ alt }: { alt?: string }) => alt,
    // Headings in the text would disturb the heading structure of the page.
    ...Object.fromEntries(['h1', 'h2', 'h3', 'h4', 'h5', 'h6'].map(tag => [tag, Heading])),
  },
}

/** For dialogs: a page of the app would open behind them. */
const WEB_LINKS_ONLY: MarkdownToJSX.Options = { ...OPTIONS, overrides: { ...OPTIONS.overrides, a: WebLink } }

const INLINE_TAGS = new Set<unknown>([SafeLink, 'code', 'del', 'em', 'strong', 'sup'])

export interface MarkdownProps {
  children: string
  webLinksOnly?: boolean
}

export function Markdown({ children, webLinksOnly = false }: MarkdownProps) {
  return compiler(children, webLinksOnly ? WEB_LINKS_ONLY : OPTIONS)
}

export function renderMarkdownAsPlainText(markdown: string): string {
  return readText(compiler(markdown, OPTIONS)).replaceAll(/\s+/g, ' ').trim()
}

function SafeLink({ href = '', children }: { href?: string; children?: ReactNode }) {
  if (isAppPath(href)) {
    return (
      <Link to={href} className={styles.link}>
        {children}
      </Link>
    )
  }
  return <WebLink href={href}>{children}</WebLink>
}

function WebLink({ href = '', children }: { href?: string; children?: ReactNode }) {
  if (!isHttpUrl(href)) return children
  return (
    <a href={href} target="_blank" rel="noopener noreferrer" className={styles.link}>
      {children}
    </a>
  )
}

function Heading({ children }: { children?: ReactNode }) {
  return (
    <p>
      <strong>{children}</strong>
    </p>
  )
}

/** Returns the text of a node. It is separated by spaces between blocks, but not around inline elements. */
function readText(node: ReactNode): string {
  if (Array.isArray(node)) return node.map(readText).join('')
  if (isValidElement<{ children?: ReactNode }>(node)) {
    const text = readText(node.props.children)
    return INLINE_TAGS.has(node.type) ? text : ` ${text} `
  }
  return typeof node === 'string' || typeof node === 'number' ? String(node) : ''
}
