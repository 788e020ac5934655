/*
 * Checks what `appI18n.t` makes of plurals, phone numbers, amounts and markup, and which
 * placeholders it leaves as written.
 */
import { expect, it } from 'vitest'
import { appI18n } from './app-i18n'

// The calls to `t` run while this table is built, before the first test starts, so the texts and
// formatters must be registered by then. Single braces are no placeholders for i18next and pass
// through.
it.each([
  ['one', appI18n.t('global.timeAgo.minutesAgo', { count: 1 }), '1 min ago'],
  ['none', appI18n.t('global.timeAgo.minutesAgo', { count: 0 }), '0 mins ago'],
  [
    'a phone number',
    appI18n.t('messagingPage.subheadingText', { phoneNumber: '5550100199' }),
    '(555) 010-0199 from',
  ],
  ['an amount of money', appI18n.t('global.currency.default', { value: 1234.5 }), '$1,234.50'],
  [
    'a name with markup, as typed',
    appI18n.t('pbxQuerySwitch.confirm.message', { pbxName: 'A & <b>' }),
    'Want to set your PBX to A & <b>?',
  ],
  [
    'a service variable, as written',
    appI18n.t('switchboard.nodes.smsNotification.messagePlaceholder'),
    'Missed call from {CALLER_ID}-{CALLER_NUMBER}',
  ],
  [
    'a placeholder without its value, as written',
    appI18n.t('musicOnHold.audioTracks.fileSizeExceeded'),
    expect.stringContaining('{{size}}'),
  ],
])('formats %s', (_what, text, expected) => expect(text).toEqual(expected))
