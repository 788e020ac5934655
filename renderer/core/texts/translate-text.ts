/** A translation function, such as `t` of react-i18next. */
export type TranslationFunction = (key: string, options: TextValues & { defaultValue: string }) => unknown

/** The values of placeholders by name. */
type TextValues = Record<string, unknown>

/** A function that returns the translation of a key, or `defaultText` without one. */
export type TranslateWithDefault = (key: string, defaultText: string, values?: TextValues) => string

/** Returns the translation of a key. Uses `defaultText` if there is no translation function or no translation. */
export function translateText(
  t: TranslationFunction | undefined,
  key: string,
  defaultText: string,
  values?: TextValues,
): string {
  const text = t?.(key, { defaultValue: defaultText, ...values })
  return typeof text === 'string' && text !== key ? text : fillPlaceholders(defaultText, values)
}

export function createTextTranslator(t: TranslationFunction | undefined): TranslateWithDefault {
  return (key, defaultText, values) => translateText(t, key, defaultText, values)
}

function fillPlaceholders(text: string, values?: TextValues): string {
  if (!values) return text
  return text.replace(/\{\{\s*(\w+)\s*\}\}/g, (_placeholder, name: string) => String(values[name] ?? ''))
}
