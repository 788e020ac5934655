import type { ToastOptions } from '@ark-ui/react/toast'
import { appToaster } from '@/core/announcements/toasts'

const TOAST_MS = 5_000

/**
 * Shows toasts longer, with a close button, since the staff of a reception desk don't watch the screen all the time.
 */
export const hotelToastAdapter = {
  create: (options: ToastOptions) => appToaster.create({ duration: TOAST_MS, closable: true, ...options }),
}
