// The short notices at the top end of the window; `ui/toast` draws them.
import { createToaster } from '@ark-ui/react/toast'

const DEFAULT_TOAST_MS = 3_250

export const appToaster = createToaster({ placement: 'top-end', pauseOnPageIdle: true })

export function showSuccessToast({ message }: { message: string }): void {
  appToaster.create({ type: 'success', title: message, duration: DEFAULT_TOAST_MS })
}

export function showErrorToast({ message }: { message: string }): void {
  appToaster.create({ type: 'error', title: message, duration: DEFAULT_TOAST_MS })
}
