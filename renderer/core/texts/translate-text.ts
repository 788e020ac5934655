/** The translation function of a page; `t` of react-i18next is one. */
export type TranslationFunction = (key: string, options: TextValues & { defaultValue: string }) => unknown

/** What the placeholders of a text stand for, by name. */
type TextValues = Record<string, unknown>

export type TextTranslator = (key: string, defaultText: string, values?: TextValues) => string

/** The page's text for a key, or the English default where there is no page, no text or only the key itself. */
export function translateText(
  t: TranslationFunction | undefined,
  key: string,
  defaultText: string,
  values?: TextValues,
): string {
  const text = t?.(key, { defaultValue: defaultText, ...values })
  return typeof text === 'string' && text !== key ? text : fillPlaceholders(defaultText, values)
}

export function createTextTranslator(t: TranslationFunction | undefined): TextTranslator {
  return (key, defaultText, values) => translateText(t, key, defaultText, values)
}

function fillPlaceholders(text: string, values?: TextValues): string {
  if (!values) return text
  return text.replace(/\{\{\s*(\w+)\s*\}\}/g, (_placeholder, name: string) => String(values[name] ?? ''))
}
