// Sends commands to several phones and shows a toast with the outcome. Only one command runs at a time.
import { useMutation } from '@tanstack/react-query'
import { useTranslation } from 'react-i18next'
import { showApiErrorToast } from '@/core/announcements/api-error-toast'
import { showSuccessToast } from '@/core/announcements/toasts'
import { rebuildDevices, reprovisionDevices, setDesiredFirmware } from '../device-changes'

interface Order {
  send: () => Promise<unknown>
  done: { message: string; description: string }
  failed: { title: string; describe: (failure: unknown) => string }
  /** Called after a success, unless the component has unmounted. */
  onDone?: () => void
  onSettled?: () => void
}

interface OfDevices {
  ids: number[]
  onDone: () => void
}

export function useDeviceCommands(pbxId: number) {
  const { t } = useTranslation()
  const { isPending, mutate } = useMutation({
    mutationFn: ({ send }: Order) => send(),
    onSuccess: (_answer, { done }) => showSuccessToast(done),
    onError: (failure, { failed: { title, describe } }) =>
      showApiErrorToast(failure, { title, otherwise: describe(failure) }),
  })
  const give = (order: Order) => {
    if (!isPending) mutate(order, { onSuccess: () => order.onDone?.(), onSettled: () => order.onSettled?.() })
  }

  return {
    isPending,

    reload: ({ ids, reboots, onDone }: OfDevices & { reboots: boolean }) => {
      const count = ids.length
      const order = reboots ? 'reboot' : 'reload'
      give({
        send: () => reprovisionDevices(pbxId, ids, { reboots }),
        done: {
          message: t(`devices.toast.${order}Started`),
          description: t(`devices.toast.${order}StartedDescription`, { count }),
        },
        failed: {
          title: t(`devices.toast.${order}Failed`),
          describe: () => t(`devices.toast.${order}FailedDescription`, { count }),
        },
        onDone,
      })
    },

    setFirmware: ({ ids, version, onDone }: OfDevices & { version: string }) =>
      give({
        send: async () => {
          const failed = await setDesiredFirmware(pbxId, ids, version)
          if (failed > 0) throw new PhonesFailed(failed)
        },
        done: {
          message: t('devices.toast.firmwareSet'),
          description: t('devices.toast.firmwareSetDescription', { count: ids.length }),
        },
        failed: {
          title: t('devices.toast.firmwareFailed'),
          describe: failure =>
            t('devices.toast.firmwareFailedDescription', {
              count: failure instanceof PhonesFailed ? failure.count : ids.length,
            }),
        },
        onDone,
      }),

    rebuild: ({ reboots, onSettled }: { reboots: boolean; onSettled: () => void }) => {
      const order = reboots ? 'rebuildReboot' : 'rebuild'
      give({
        send: () => rebuildDevices(pbxId, { reboots }),
        done: {
          message: t(`devices.toast.${order}Started`),
          description: t(`devices.toast.${order}StartedDescription`),
        },
        failed: {
          title: t(`devices.toast.${order}Failed`),
          describe: () => t(`devices.toast.${order}FailedDescription`),
        },
        onSettled,
      })
    },
  }
}

class PhonesFailed extends Error {
  constructor(readonly count: number) {
    super(`${count} phones took no firmware`)
  }
}
