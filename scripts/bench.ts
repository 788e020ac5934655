// `npm run bench`: prints each figure of the speed table beside its limit. It measures, and never fails a run.
// `npm run bench -- faxes` runs only the measurements whose name contains this text.
import { measureAdministration } from './bench/administration'
import { measureAgentStatusDisplay } from './bench/agent-status'
import { measureBlockedNumberList } from './bench/blocked-numbers'
import { measureCallCenter } from './bench/call-center'
import { measureCallList } from './bench/call-list'
import { measureContacts } from './bench/contacts'
import { measureDevices } from './bench/devices'
import { measureExtensions } from './bench/extensions'
import { measureFaxes } from './bench/faxes'
import { measureHotelRooms } from './bench/hotel-rooms'
import { measureHotelWakeups } from './bench/hotel-wakeups'
import { measureKit } from './bench/kit'
import { measureLanguages } from './bench/languages'
import { measureEventLoad } from './bench/live'
import { measureMainScreen } from './bench/main-screen'
import { measureMessagingGroups } from './bench/messaging-groups'
import { measureMissedCalls } from './bench/missed-calls'
import { measureNewCallForm } from './bench/new-call'
import { measurePbxSettings } from './bench/pbx-settings'
import { measurePhoneCalls } from './bench/phone-calls'
import { measurePhoneKeys } from './bench/phone-keys'
import { measurePhoneNumberList } from './bench/phone-number-list'
import { measurePhonePage } from './bench/phone-page'
import { measurePopup } from './bench/popup'
import { measurePopupCallHandling } from './bench/popup-call-handling'
import { measureReports } from './bench/reports'
import { measureSchedules } from './bench/schedules'
import { measureStoredSessionSize } from './bench/session'
import { measureSettings } from './bench/settings'
import { measureShell } from './bench/shell'
import { measureSignInPage } from './bench/sign-in'
import { runInBenchContext } from './bench/stage'
import { measureStatusPage } from './bench/status'
import { measureSwitchboards } from './bench/switchboards'
import { measureTextMessages } from './bench/text-messages'
import { measureTranscriptPlayback } from './bench/transcript-playback'
import { measureQuitForUpdate } from './bench/updates'
import { measureUserGroups } from './bench/user-groups'

const MEASUREMENTS = [
  measureSignInPage,
  measurePopup,
  measureStoredSessionSize,
  measureKit,
  measureMainScreen,
  measureStatusPage,
  measureNewCallForm,
  measureMissedCalls,
  measureTextMessages,
  measureContacts,
  measureFaxes,
  measureBlockedNumberList,
  measurePhonePage,
  measureSettings,
  measureEventLoad,
  measurePhoneCalls,
  measureTranscriptPlayback,
  measureReports,
  measureCallCenter,
  measureHotelRooms,
  measureHotelWakeups,
  measureAgentStatusDisplay,
  measureCallList,
  measureAdministration,
  measurePbxSettings,
  measureShell,
  measureQuitForUpdate,
  measurePopupCallHandling,
  measureUserGroups,
  measurePhoneKeys,
  measureExtensions,
  measureDevices,
  measurePhoneNumberList,
  measureMessagingGroups,
  measureSchedules,
  measureSwitchboards,
  measureLanguages,
]

const [namePart = ''] = process.argv.slice(2)
const selected = MEASUREMENTS.filter(({ name }) => name.toLowerCase().includes(namePart.toLowerCase()))

await runInBenchContext(async bench => {
  for (const measure of selected) {
    try {
      for (const { label, value, limit, isWithin } of await measure(bench)) {
        console.log(`${isWithin ? ' ' : '!'} ${label.padEnd(48)} ${value.padEnd(44)} limit ${limit}`)
      }
    } catch (error) {
      // A failed measurement doesn't stop the others.
      console.log(`! ${measure.name} has broken off:`, error)
    }
  }
})
