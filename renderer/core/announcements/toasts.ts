// Functions that show toasts. `ui/toast` renders them.
import { createToaster } from '@ark-ui/react/toast'
import type { ReactNode } from 'react'

const DEFAULT_TOAST_MS = 3_250
/** Long enough to read the reason of an error. */
const EXPLAINED_ERROR_MS = 5_000

/**
 * Shows the results of the user's actions. The toasts don't cover the header and the toolbar: their buttons close and
 * save a page, and a toast stays as long as the pointer is over it.
 */
export const appToaster = createToaster({
  placement: 'top-end',
  pauseOnPageIdle: true,
  offsets: { top: '10rem', right: '1rem', bottom: '1rem', left: '1rem' },
})

/** Shows questions that aren't urgent. */
export const bottomStartToaster = createToaster({ placement: 'bottom-start', pauseOnPageIdle: true })

/** The `meta` of a toast. */
export interface ToastDisplayOptions {
  closable?: boolean
  /** Renders the whole toast instead of the default one. */
  customRender?: (toast: { onClose: () => void }) => ReactNode
}

interface ToastText {
  message: string
  description?: string | undefined
}

export interface ErrorToastOptions extends ToastText {
  /** A visible toast with the same ID is replaced. */
  id?: string
  /** In milliseconds. */
  duration?: number
}

export function showSuccessToast({ message, description }: ToastText): void {
  appToaster.create({ type: 'success', title: message, description, duration: DEFAULT_TOAST_MS })
}

/** Shows that an action succeeded only partially. */
export function showWarningToast({ message, description }: ToastText): void {
  appToaster.create({ type: 'warning', title: message, description, duration: DEFAULT_TOAST_MS })
}

export function showErrorToast({
  id,
  message,
  description,
  duration = description ? EXPLAINED_ERROR_MS : DEFAULT_TOAST_MS,
}: ErrorToastOptions): void {
  appToaster.create({ ...(id && { id }), type: 'error', title: message, description, duration })
}

/**
 * Shows an error with a button, until the user presses that or closes the toast, or until `signal` aborts. Resolves to
 * whether the button was pressed.
 */
export function showErrorToastWithButton(
  { message, description }: ToastText,
  label: string,
  signal?: AbortSignal,
): Promise<boolean> {
  return new Promise(resolve => {
    const id = appToaster.create({
      type: 'error',
      title: message,
      description,
      duration: Number.POSITIVE_INFINITY,
      closable: true,
      action: { label, onClick: () => resolve(true) },
      onStatusChange: ({ status }) => {
        if (status !== 'visible') resolve(false)
      },
    })
    // The toaster ignores this change if another toast is created during the same render.
    signal?.addEventListener('abort', () => queueMicrotask(() => appToaster.remove(id)))
  })
}

/** Shows a neutral message, such as that there was nothing to do. */
export function showInfoToast({ message, description }: ToastText): void {
  appToaster.create({ type: 'info', title: message, description, duration: DEFAULT_TOAST_MS })
}
