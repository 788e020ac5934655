// Each language has its own emoji data, which is loaded on first use.
import type { Emoji, MessagesDataset } from 'emojibase'
import type { EmojiData } from 'frimousse'

const TABLES = {
  en: () => Promise.all([import('emojibase-data/en/data.json'), import('emojibase-data/en/messages.json')]),
  es: () => Promise.all([import('emojibase-data/es/data.json'), import('emojibase-data/es/messages.json')]),
  fr: () => Promise.all([import('emojibase-data/fr/data.json'), import('emojibase-data/fr/messages.json')]),
  ko: () => Promise.all([import('emojibase-data/ko/data.json'), import('emojibase-data/ko/messages.json')]),
}
type EmojiLanguage = keyof typeof TABLES

/** Many machines, including those of recipients, show newer emojis as empty boxes. */
const NEWEST_VERSION = 15
/** The group of skin tones and hair styles, which are only parts of emojis. */
const PARTS = 2

export async function loadEmojis(language: string): Promise<EmojiData> {
  const locale = findEmojiLanguage(language)
  const [{ default: emojis }, { default: messages }] = await TABLES[locale]()
  return toEmojiData(locale, emojis, messages)
}

function findEmojiLanguage(language: string): EmojiLanguage {
  const [name = ''] = language.split('-')
  const isKnown = (key: string): key is EmojiLanguage => Object.hasOwn(TABLES, key)
  return isKnown(name) ? name : 'en'
}

function toEmojiData(locale: EmojiLanguage, emojis: Emoji[], messages: MessagesDataset): EmojiData {
  return {
    locale,
    emojis: emojis.flatMap(({ emoji, group, label, tags = [], version }) =>
      group === undefined || group === PARTS || version > NEWEST_VERSION
        ? []
        : [{ emoji, category: group, label, tags, version }],
    ),
    categories: messages.groups
      .filter(({ order }) => order !== PARTS)
      .map(({ order, message }) => ({ index: order, label: message })),
    skinTones: { light: '', 'medium-light': '', medium: '', 'medium-dark': '', dark: '' },
  }
}
