// The short notices of the window; `ui/toast` draws them.
import { createToaster } from '@ark-ui/react/toast'
import type { ReactNode } from 'react'

const DEFAULT_TOAST_MS = 3_250
/** Long enough to read the reason of an error. */
const EXPLAINED_ERROR_MS = 5_000

/**
 * Shows results of what the user did. The header and the toolbar below it stay free, because they have the buttons
 * that close and save a page, and a toast stays for as long as the pointer is on it.
 */
export const appToaster = createToaster({
  placement: 'top-end',
  pauseOnPageIdle: true,
  offsets: { top: '10rem', right: '1rem', bottom: '1rem', left: '1rem' },
})

/** The bottom start: what the app would like to know, when the user has a moment. */
export const bottomStartToaster = createToaster({ placement: 'bottom-start', pauseOnPageIdle: true })

/** What a toast carries as its `meta`. */
export interface ToastMeta {
  closable?: boolean
  /** Draws the whole toast, in place of the usual card. */
  customRender?: (toast: { onClose: () => void }) => ReactNode
}

interface Notice {
  message: string
  description?: string | undefined
}

export interface ErrorNotice extends Notice {
  /** In milliseconds. */
  duration?: number
}

export function showSuccessToast({ message, description }: Notice): void {
  appToaster.create({ type: 'success', title: message, description, duration: DEFAULT_TOAST_MS })
}

/** It was done, though not all of it. */
export function showWarningToast({ message, description }: Notice): void {
  appToaster.create({ type: 'warning', title: message, description, duration: DEFAULT_TOAST_MS })
}

export function showErrorToast({
  message,
  description,
  duration = description ? EXPLAINED_ERROR_MS : DEFAULT_TOAST_MS,
}: ErrorNotice): void {
  appToaster.create({ type: 'error', title: message, description, duration })
}

/** Nothing was done, and nothing is wrong. */
export function showInfoToast({ message, description }: Notice): void {
  appToaster.create({ type: 'info', title: message, description, duration: DEFAULT_TOAST_MS })
}
