// Components that the first paint of the popup doesn't need, such as the phone number formats of all countries. They
// load when the page is idle, usually long before the first call.
import { type ComponentProps, lazy, Suspense } from 'react'
import { runWhenIdle } from '@/core/platform/idle'
import { POPUP_BUTTON_DEFAULTS } from './popup-action-button'

const importNumber = () => import('./caller-number')
const importParkButton = () => import('../action-tiles/park-and-accept-button')

const FormattedNumber = lazy(() => importNumber().catch(() => ({ default: PlainNumber })))
const ParkButton = lazy(() =>
  importParkButton().then(
    ({ ParkAndAcceptButton }) => ({ default: ParkAndAcceptButton }),
    () => ({ default: () => null }),
  ),
)
const Announcements = lazy(async () => {
  await new Promise<void>(runWhenIdle)
  void Promise.allSettled([importNumber(), importParkButton()])
  return import('./popup-announcements').catch(() => ({ default: () => null }))
})

export function LazyCallerNumber({ number }: { number: string }) {
  return (
    <Suspense fallback={<PlainNumber number={number} />}>
      <FormattedNumber number={number} />
    </Suspense>
  )
}

function PlainNumber({ number }: { number: string }) {
  return number
}

/** Reserves the space of the button until it has loaded. */
export function ParkAndAcceptButton(properties: ComponentProps<typeof ParkButton>) {
  return (
    <Suspense fallback={<span className={POPUP_BUTTON_DEFAULTS.className} />}>
      <ParkButton {...properties} />
    </Suspense>
  )
}

export function LazyPopupCallAnnouncements(properties: ComponentProps<typeof Announcements>) {
  return (
    <Suspense>
      <Announcements {...properties} />
    </Suspense>
  )
}
