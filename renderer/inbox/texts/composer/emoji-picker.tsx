import { EmojiPicker as Picker } from 'frimousse'
import { useTranslation } from 'react-i18next'
import { EmptySearchResults } from '@/ui/placeholder/empty-search-results'
import { Spinner } from '@/ui/placeholder/spinner'
import { loadEmojis } from './emoji-data'
import styles from './emoji-picker.module.css'

export function EmojiPicker({ onSelect }: { onSelect: (emoji: string) => void }) {
  const { t, i18n } = useTranslation()
  return (
    <Picker.Root
      className={styles.picker}
      locale={i18n.language}
      resolveEmojiData={loadEmojis}
      onEmojiSelect={({ emoji }) => onSelect(emoji)}
    >
      <Picker.Search className={styles.search} autoFocus aria-label={t('messageInput.emojis')} />
      <Picker.Viewport className={styles.emojis}>
        <Picker.Loading className={styles.message}>
          <Spinner />
        </Picker.Loading>
        <Picker.Empty>{({ search }) => <EmptySearchResults search={search} />}</Picker.Empty>
        <Picker.List components={COMPONENTS} />
      </Picker.Viewport>
    </Picker.Root>
  )
}

const COMPONENTS: NonNullable<Parameters<typeof Picker.List>[0]['components']> = {
  CategoryHeader: ({ category, ...attributes }) => (
    <div {...attributes} className={styles.category}>
      {category.label}
    </div>
  ),
  Row: ({ children, ...attributes }) => (
    <div {...attributes} className={styles.row}>
      {children}
    </div>
  ),
  Emoji: ({ emoji, ...attributes }) => (
    <button
      {...attributes}
      type="button"
      className={styles.emoji}
      title={emoji.label}
      data-active={emoji.isActive || undefined}
    >
      {emoji.emoji}
    </button>
  ),
}
