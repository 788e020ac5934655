// A gallery of all icons, for developers. Its texts are not translated.
import '@/core/texts/all-texts'
import { type ReactNode, useEffect, useState } from 'react'
import { ScrollPane } from '@/ui/scroll/scroll-pane'
import { SearchInput } from '@/ui/search/search-input'
import { ColorModeToggle } from './color-mode-toggle'
import styles from './icons-page.module.css'
import { LINE_ICON_LIST } from './line-icons'
import { loadSvgAssetEntries, type SvgAssetEntry } from './svg-assets'

export function IconsPage() {
  const [assets, setAssets] = useState<SvgAssetEntry[]>([])
  const [query, setQuery] = useState('')
  useEffect(() => {
    loadSvgAssetEntries().then(setAssets, () => undefined)
  }, [])
  const isFound = ({ name }: { name: string }) => name.toLowerCase().includes(query)
  return (
    <main className={styles.page}>
      <h1 className="visually-hidden">Icons</h1>
      <header className={styles.header}>
        <SearchInput
          placeholder="Search icons..."
          inputLabel="Search icons"
          onChange={({ value }) => setQuery(value.toLowerCase().trim())}
        />
        <ColorModeToggle />
      </header>
      <ScrollPane className={styles.sections} tabIndex={0} role="region" aria-label="Found icons">
        <Gallery title="Lucide Icons">
          {LINE_ICON_LIST.filter(isFound).map(({ name, Icon }) => (
            <Card key={name} name={name} origin="lucide-react">
              <Icon width={32} height={32} />
            </Card>
          ))}
        </Gallery>
        <Gallery title="SVG Assets">
          {assets.filter(isFound).map(({ name, folder, fullPath, Component }) => (
            <Card key={fullPath} name={name} origin={`/${folder}`}>
              <Component width={32} height={32} />
            </Card>
          ))}
        </Gallery>
      </ScrollPane>
    </main>
  )
}

function Gallery({ title, children }: { title: string; children: ReactNode[] }) {
  if (children.length === 0) return null
  return (
    <section>
      <h2 className={styles.title}>
        {title} <span className={styles.count}>({children.length})</span>
      </h2>
      <ul className={styles.cards}>{children}</ul>
    </section>
  )
}

function Card({ name, origin, children }: { name: string; origin: string; children: ReactNode }) {
  return (
    <li className={styles.card}>
      <div className={styles.image}>{children}</div>
      {name}
      <span className={styles.origin}>{origin}</span>
    </li>
  )
}
