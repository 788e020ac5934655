import { Toast, Toaster } from '@ark-ui/react/toast'
import { createPortal } from 'react-dom'
import { ToastDisposition } from '@/core/events/process-updated'
import { appToaster } from '@/core/page/toasts'
import { ToastContent } from './toast-content'
import styles from './toasters.module.css'

const DISPOSITIONS = new Map<string | undefined, ToastDisposition>([
  ['success', ToastDisposition.Success],
  ['error', ToastDisposition.Error],
  ['warning', ToastDisposition.Warning],
  ['loading', ToastDisposition.Loading],
])

/** Shows the toasts of the page, above everything else. Each window mounts it once. */
export function Toasters() {
  return createPortal(
    <Toaster toaster={appToaster}>
      {({ id, type, title, description, action, closable }) => (
        <Toast.Root className={styles.toast}>
          <ToastContent
            status={DISPOSITIONS.get(type) ?? ToastDisposition.Info}
            title={title && <Toast.Title>{title}</Toast.Title>}
            description={description && <Toast.Description>{description}</Toast.Description>}
            showCloseButton={closable}
            onClose={() => appToaster.dismiss(id)}
          >
            {action && <Toast.ActionTrigger className={styles.action}>{action.label}</Toast.ActionTrigger>}
          </ToastContent>
        </Toast.Root>
      )}
    </Toaster>,
    document.body,
  )
}
