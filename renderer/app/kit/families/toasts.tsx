import { ToastDisposition } from '@/core/events/process-updated'
import { ToastContent } from '@/ui/toast/toast-content'
import type { Samples } from '../samples'

export const samples: Samples = {
  ToastContent: {
    success: <ToastContent status={ToastDisposition.Success} title="Voicemail moved" />,
    error: <ToastContent status={ToastDisposition.Error} title="Not moved" description="Try again." />,
    warning: <ToastContent status={ToastDisposition.Warning} title="The line is weak" showCloseButton />,
    info: <ToastContent status={ToastDisposition.Info} title="PBX changed to:" description="Smile" />,
    loading: <ToastContent status={ToastDisposition.Loading} title="Sending" />,
  },
}
