export interface DateFormat {
  format: (moment: Date | number) => string
}

/**
 * Like `Intl.DateTimeFormat`, also for Nepali, of which Chromium knows no months and weekdays: it would write "M12" and
 * "Wed" or "Wednesday". Its digits are Latin, as everywhere in the app.
 */
export function createDateFormat(language: string, options: Intl.DateTimeFormatOptions): DateFormat {
  if (language.split('-', 1)[0] !== 'ne') return new Intl.DateTimeFormat(language, options)
  const format = new Intl.DateTimeFormat(language, { numberingSystem: 'latn', ...options })
  const ending = options.weekday === 'short' ? '' : 'बार'
  return {
    format: moment =>
      format
        .formatToParts(moment)
        .map(({ type, value }) => {
          if (type === 'month') return NEPALI_MONTHS[value] ?? value
          const weekday = type === 'weekday' && NEPALI_WEEKDAYS[value.slice(0, 3)]
          return weekday ? weekday + ending : value
        })
        .join(''),
  }
}

const NEPALI_MONTHS: Partial<Record<string, string>> = {
  M01: 'जनवरी',
  M02: 'फेब्रुअरी',
  M03: 'मार्च',
  M04: 'अप्रिल',
  M05: 'मे',
  M06: 'जुन',
  M07: 'जुलाई',
  M08: 'अगस्ट',
  M09: 'सेप्टेम्बर',
  M10: 'अक्टोबर',
  M11: 'नोभेम्बर',
  M12: 'डिसेम्बर',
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
