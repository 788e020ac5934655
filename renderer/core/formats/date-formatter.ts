import { getLocalTimeZone } from '@internationalized/date'

interface DateFormatter {
  format: (moment: Date | number) => string
}

const formatters = new Map<string, DateFormatter>()

/**
 * Creates an `Intl.DateTimeFormat`, or reuses an equal one, because creating it takes longer than rendering the rest of
 * a row. For Nepali, it adds the names of months and weekdays: Chromium lacks them, and shows them in the browser's
 * language or as "M12". Digits are Latin, as everywhere in the app.
 */
export function createDateFormatter(language: string, options: Intl.DateTimeFormatOptions): DateFormatter {
  const key = `${language} ${JSON.stringify(options)}`
  const createFormatter = options.timeZone ? createNewFormatter : createLocalFormatter
  const formatter = formatters.get(key) ?? createFormatter(language, options)
  formatters.set(key, formatter)
  return formatter
}

/** The computer can get another time zone while the app is open. */
function createLocalFormatter(language: string, options: Intl.DateTimeFormatOptions): DateFormatter {
  let timeZone = getLocalTimeZone()
  let formatter = createNewFormatter(language, { ...options, timeZone })
  return {
    format: moment => {
      if (timeZone !== getLocalTimeZone()) {
        timeZone = getLocalTimeZone()
        formatter = createNewFormatter(language, { ...options, timeZone })
      }
      return formatter.format(moment)
    },
  }
}

function createNewFormatter(language: string, options: Intl.DateTimeFormatOptions): DateFormatter {
  if (language.split('-', 1)[0] !== 'ne') return new Intl.DateTimeFormat(language, options)
  const format = new Intl.DateTimeFormat([language, 'en-US'], { numberingSystem: 'latn', ...options })
  const suffix = options.weekday === 'short' ? '' : 'बार'
  return {
    format: moment =>
      format
        .formatToParts(moment)
        .map(({ type, value }) => {
          if (type === 'month') return getMonthName(value)
          const weekday = type === 'weekday' && NEPALI_WEEKDAYS[value.slice(0, 3)]
          return weekday ? weekday + suffix : value
        })
        .join(''),
  }
}

function getMonthName(value: string): string {
  const [, number] = /^M(\d+)$/.exec(value) ?? []
  const name = number ? Object.values(NEPALI_MONTHS)[Number(number) - 1] : NEPALI_MONTHS[value.slice(0, 3)]
  return name ?? value
}

const NEPALI_MONTHS: Partial<Record<string, string>> = {
  Jan: 'जनवरी',
  Feb: 'फेब्रुअरी',
  Mar: 'मार्च',
  Apr: 'अप्रिल',
  May: 'मे',
  Jun: 'जुन',
  Jul: 'जुलाई',
  Aug: 'अगस्ट',
  Sep: 'सेप्टेम्बर',
  Oct: 'अक्टोबर',
  Nov: 'नोभेम्बर',
  Dec: 'डिसेम्बर',
}

const NEPALI_WEEKDAYS: Partial<Record<string, string>> = {
  Sun: 'आइत',
  Mon: 'सोम',
  Tue: 'मंगल',
  Wed: 'बुध',
  Thu: 'बिही',
  Fri: 'शुक्र',
  Sat: 'शनि',
}
