// Markdown that others wrote. What it says in HTML stays text, and its links lead nowhere but to the web and to
// screens of the app. Its library is heavy: pages take `markdown-text.tsx`, which fetches this when it is needed.
import { compiler, type MarkdownToJSX } from 'markdown-to-jsx/react'
import { Fragment, isValidElement, type ReactNode } from 'react'
import { Link } from 'react-router'
import { isAppPath, isWebAddress } from '@/core/page/link-target'
import styles from './markdown.module.css'

const OPTIONS: MarkdownToJSX.Options = {
  disableParsingRawHTML: true,
  disableFrontmatter: true,
  forceBlock: true,
  wrapper: Fragment,
  overrides: {
    a: SafeLink,
    img: ({ alt }: { alt?: string }) => alt,
    // The page has its own order of headings.
    ...Object.fromEntries(['h1', 'h2', 'h3', 'h4', 'h5', 'h6'].map(tag => [tag, Heading])),
  },
}

/** For a dialog: a screen of the app would open behind it. */
const WEB_LINKS_ONLY: MarkdownToJSX.Options = { ...OPTIONS, overrides: { ...OPTIONS.overrides, a: WebLink } }

const INLINE_TAGS = new Set<unknown>([SafeLink, 'code', 'del', 'em', 'strong', 'sup'])

export interface MarkdownProps {
  children: string
  webLinksOnly?: boolean
}

export function Markdown({ children, webLinksOnly = false }: MarkdownProps) {
  return compiler(children, webLinksOnly ? WEB_LINKS_ONLY : OPTIONS)
}

export function readPlainText(markdown: string): string {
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
  if (!isWebAddress(href)) return children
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

/** Blocks stand apart, words that are set off do not. */
function readText(node: ReactNode): string {
  if (Array.isArray(node)) return node.map(readText).join('')
  if (isValidElement<{ children?: ReactNode }>(node)) {
    const text = readText(node.props.children)
    return INLINE_TAGS.has(node.type) ? text : ` ${text} `
  }
  return typeof node === 'string' || typeof node === 'number' ? String(node) : ''
}
