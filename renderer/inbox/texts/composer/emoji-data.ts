// Each language has its own emoji data, which is loaded on first use.
import type { Emoji, MessagesDataset } from 'emojibase'
import type { EmojiData } from 'frimousse'

const DATA_LOADERS = {
  en: () => Promise.all([import('emojibase-data/en/data.json'), import('emojibase-data/en/messages.json')]),
  es: () => Promise.all([import('emojibase-data/es/data.json'), import('emojibase-data/es/messages.json')]),
  fr: () => Promise.all([import('emojibase-data/fr/data.json'), import('emojibase-data/fr/messages.json')]),
  ko: () => Promise.all([import('emojibase-data/ko/data.json'), import('emojibase-data/ko/messages.json')]),
}
type EmojiLanguage = keyof typeof DATA_LOADERS

/** Many machines, including those of recipients, show newer emojis as empty boxes. */
const MAX_EMOJI_VERSION = 15
/** The group of skin tones and hair styles, which are only parts of emojis. */
const COMPONENT_GROUP = 2

export async function loadEmojis(language: string): Promise<EmojiData> {
  const locale = findEmojiLanguage(language)
  const [{ default: emojis }, { default: messages }] = await DATA_LOADERS[locale]()
  return toEmojiData(locale, emojis, messages)
}

function findEmojiLanguage(language: string): EmojiLanguage {
  const [name = ''] = language.split('-')
  const isSupported = (key: string): key is EmojiLanguage => Object.hasOwn(DATA_LOADERS, key)
  return isSupported(name) ? name : 'en'
}

function toEmojiData(locale: EmojiLanguage, emojis: Emoji[], messages: MessagesDataset): EmojiData {
  return {
    locale,
    emojis: emojis.flatMap(({ emoji, group, label, tags = [], version }) =>
      group === undefined || group === COMPONENT_GROUP || version > MAX_EMOJI_VERSION
        ? []
        : [{ emoji, category: group, label, tags, version }],
    ),
    categories: messages.groups
      .filter(({ order }) => order !== COMPONENT_GROUP)
      .map(({ order, message }) => ({ index: order, label: message })),
    skinTones: { light: '', 'medium-light': '', medium: '', 'medium-dark': '', dark: '' },
  }
}
