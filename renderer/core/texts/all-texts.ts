import { formatPhoneNumber } from '@/core/formats/phone-numbers'
import english from '../../../locales/en.json?raw'
import { appI18n } from './app-i18n'

// Completes the texts. Import it (late) wherever more than the signed-out pages is shown. As plain text, the
// table is a module of its own beside the groups that `signed-out-texts.ts` takes out of the same file.
appI18n.addResourceBundle('en', 'translation', JSON.parse(english), true, true, { skipCopy: true })
appI18n.services.formatter?.add('phone', formatPhoneNumber)
