import type { ToastOptions } from '@ark-ui/react/toast'
import { appToaster } from '@/core/page/toasts'

const TOAST_MS = 5_000

/** At a reception desk nobody looks at the screen all the time: these stay longer, and can be closed. */
export const hotelToastAdapter = {
  create: (options: ToastOptions) => appToaster.create({ duration: TOAST_MS, closable: true, ...options }),
}
