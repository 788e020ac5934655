import { formatPhoneNumber } from '@/core/formats/phone-numbers'
import english from '../../../locales/en.json?raw'
import { appI18n } from './app-i18n'

// Adds all English texts. Pages after the sign-in import this module, as late as possible. `?raw` puts the table into a
// separate module, because `signed-out-texts.ts` imports parts of the same file.
appI18n.addResourceBundle('en', 'translation', JSON.parse(english), true, true, { skipCopy: true })
appI18n.services.formatter?.add('phone', formatPhoneNumber)
