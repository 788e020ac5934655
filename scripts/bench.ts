// `npm run bench`: the figures of the speed table, each beside its limit. It measures; it never fails a run.
import { measureCalls } from './bench/calls'
import { measureKit } from './bench/kit'
import { measureLive } from './bench/live'
import { measureMainScreen } from './bench/main-screen'
import { measurePopup } from './bench/popup'
import { measureSession } from './bench/session'
import { measureShell } from './bench/shell'
import { measureSignIn } from './bench/sign-in'
import { withStage } from './bench/stage'

const MEASUREMENTS = [
  measureSignIn,
  measurePopup,
  measureSession,
  measureKit,
  measureMainScreen,
  measureLive,
  measureCalls,
  measureShell,
]

await withStage(async stage => {
  for (const measure of MEASUREMENTS) {
    for (const { what, value, limit, isWithin } of await measure(stage)) {
      console.log(`${isWithin ? ' ' : '!'} ${what.padEnd(48)} ${value.padEnd(44)} limit ${limit}`)
    }
  }
})
