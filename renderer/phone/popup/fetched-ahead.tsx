// What the popup's first picture does without: the numbering plans of the whole world, and menus. It is fetched as
// soon as the page is idle, long before the first call, which counts without it too.
import { type ComponentProps, lazy, Suspense } from 'react'
import { whenIdle } from '@/core/platform/idle'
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
  await new Promise<void>(whenIdle)
  void Promise.allSettled([importNumber(), importParkButton()])
  return import('./popup-announcements').catch(() => ({ default: () => null }))
})

export function CallerNumber({ number }: { number: string }) {
  return (
    <Suspense fallback={<PlainNumber number={number} />}>
      <FormattedNumber number={number} />
    </Suspense>
  )
}

function PlainNumber({ number }: { number: string }) {
  return number
}

/** Keeps its place until it is there. */
export function ParkAndAcceptButton(properties: ComponentProps<typeof ParkButton>) {
  return (
    <Suspense fallback={<span className={POPUP_BUTTON_DEFAULTS.className} />}>
      <ParkButton {...properties} />
    </Suspense>
  )
}

export function PopupAnnouncements(properties: ComponentProps<typeof Announcements>) {
  return (
    <Suspense>
      <Announcements {...properties} />
    </Suspense>
  )
}
