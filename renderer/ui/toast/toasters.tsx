import { Toast, Toaster, type ToastOptions } from '@ark-ui/react/toast'
import { useEffect } from 'react'
import { createPortal } from 'react-dom'
import { appToaster, bottomStartToaster, type ToastDisplayOptions } from '@/core/announcements/toasts'
import { ToastDisposition } from '@/core/events/process-updated'
import { USABLE_DURING_DIALOGS_ATTRIBUTES } from '@/ui/dialog/usable-during-dialogs'
import { watchOperationResults } from './operation-results'
import { ToastContent } from './toast-content'
import styles from './toasters.module.css'

const DISPOSITIONS = new Map<string | undefined, ToastDisposition>([
  ['success', ToastDisposition.Success],
  ['error', ToastDisposition.Error],
  ['warning', ToastDisposition.Warning],
  ['loading', ToastDisposition.Loading],
])

const TOASTERS = [appToaster, bottomStartToaster]

/** Shows the toasts above all other content. Each window must mount it once. */
export function Toasters() {
  useEffect(watchOperationResults, [])
  useEffect(() => queueMicrotask(showEarlyToasts), [])
  return createPortal(
    TOASTERS.map(toaster => (
      <Toaster key={toaster.attrs.placement} toaster={toaster} {...USABLE_DURING_DIALOGS_ATTRIBUTES}>
        {toast => (
          <Toast.Root className={styles.toast}>
            <ToastBody {...toast} onClose={() => toaster.dismiss(toast.id)} />
          </Toast.Root>
        )}
      </Toaster>
    )),
    document.body,
  )
}

/** Shows toasts that were created before the library subscribed to the toaster. */
function showEarlyToasts(): void {
  for (const toaster of TOASTERS) {
    for (const { id } of toaster.getVisibleToasts()) if (id) toaster.update(id, {})
  }
}

function ToastBody({ onClose, ...toast }: ToastOptions & { onClose: () => void }) {
  const { closable = toast.closable, customRender }: ToastDisplayOptions = toast.meta ?? {}
  if (customRender) return customRender({ onClose })
  const { type, title, description, action } = toast
  return (
    <ToastContent
      status={DISPOSITIONS.get(type) ?? ToastDisposition.Info}
      title={title && <Toast.Title>{title}</Toast.Title>}
      description={description && <Toast.Description>{description}</Toast.Description>}
      showCloseButton={closable}
      closeOnClick={closable === undefined && type !== 'loading'}
      onClose={onClose}
      // The user goes on typing in the same field after a click.
      onMouseDown={event => event.preventDefault()}
    >
      {action && <Toast.ActionTrigger className={styles.action}>{action.label}</Toast.ActionTrigger>}
    </ToastContent>
  )
}
