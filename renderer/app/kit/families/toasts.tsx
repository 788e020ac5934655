/*
 * Shows toast content in two ways: drawn directly in the page for each status, and raised by
 * buttons through the app's toasters. The buttons only create toasts, so they depend on the
 * `Toasters` element that `UiKitPage` renders beside the samples.
 */
import { appToaster, bottomStartToaster, showErrorToast, showSuccessToast } from '@/core/announcements/toasts'
import { ToastDisposition } from '@/core/events/process-updated'
import { VantriButton } from '@/ui/button/vantri-button'
import { ToastContent } from '@/ui/toast/toast-content'
import type { SamplesByComponent } from '../samples'

/**
 * The samples under `Toasters` act on click, so opening the page raises no toast. The deletion is
 * only acted out: its toast has an infinite duration, which leaves time to try 'Undo', and that
 * action just raises a success toast.
 */
export const samples: SamplesByComponent = {
  ToastContent: {
    success: <ToastContent status={ToastDisposition.Success} title="Voicemail moved" />,
    error: <ToastContent status={ToastDisposition.Error} title="Not moved" description="Try again." />,
    warning: <ToastContent status={ToastDisposition.Warning} title="The line is weak" showCloseButton />,
    info: <ToastContent status={ToastDisposition.Info} title="PBX changed to:" description="Smile" />,
    loading: <ToastContent status={ToastDisposition.Loading} title="Sending" />,
  },
  Toasters: {
    outcome: (
      <>
        <VantriButton onClick={() => showSuccessToast({ message: 'Voicemail moved' })}>Succeed</VantriButton>{' '}
        <VantriButton onClick={() => showErrorToast({ message: 'Not moved', description: 'Try again.' })}>
          Fail
        </VantriButton>
      </>
    ),
    'with an action': (
      <VantriButton
        onClick={() =>
          appToaster.create({
            title: 'Switchboard deleted',
            duration: Number.POSITIVE_INFINITY,
            closable: true,
            action: { label: 'Undo', onClick: () => showSuccessToast({ message: 'Switchboard restored' }) },
          })
        }
      >
        Delete a switchboard
      </VantriButton>
    ),
    'with custom content': (
      <VantriButton
        onClick={() =>
          bottomStartToaster.create({
            id: 'kit',
            meta: {
              // The toast carries no title, only a render function in `meta`. That function
              // receives `onClose` and hands it to the button as its click handler.
              customRender: ({ onClose }: { onClose: () => void }) => (
                <VantriButton onClick={onClose}>Thanks!</VantriButton>
              ),
            },
          })
        }
      >
        Ask for feedback
      </VantriButton>
    ),
  },
}
