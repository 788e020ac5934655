// Sends commands to several phones and shows a toast with the outcome. Only one command runs at a time.
import { useMutation } from '@tanstack/react-query'
import { useTranslation } from 'react-i18next'
import { showApiErrorToast } from '@/core/announcements/api-error-toast'
import { showSuccessToast } from '@/core/announcements/toasts'
import { rebuildDevices, reprovisionDevices, setDesiredFirmware } from '../device-changes'

/**
 * Sends device commands through one shared mutation, so a reload, a firmware change and a rebuild
 * block each other while one is pending. Each method of the hook packs its request, its toast
 * texts and its follow-up callback into an object of this type. `runCommand` passes that object to
 * the mutation, whose own handlers show the toast that matches the outcome.
 */
interface Command {
  send: () => Promise<unknown>
  successToast: { message: string; description: string }
  errorToast: { title: string; getDescription: (failure: unknown) => string }
  /** Called after a success, unless the component has unmounted. */
  onDone?: () => void
  onSettled?: () => void
}

interface CommandOptions {
  ids: number[]
  onDone: () => void
}

export function useDeviceCommands(pbxId: number) {
  const { t } = useTranslation()
  const { isPending, mutate } = useMutation({
    mutationFn: ({ send }: Command) => send(),
    onSuccess: (_result, { successToast }) => showSuccessToast(successToast),
    onError: (failure, { errorToast: { title, getDescription } }) =>
      showApiErrorToast(failure, { title, defaultDescription: getDescription(failure) }),
  })
  // A command that arrives while another is pending is dropped, without a toast or a callback. The
  // callbacks passed to `mutate` are skipped after an unmount, while the toasts, which belong to
  // `useMutation`, still appear.
  const runCommand = (command: Command) => {
    if (!isPending)
      mutate(command, { onSuccess: () => command.onDone?.(), onSettled: () => command.onSettled?.() })
  }

  return {
    isPending,

    reload: ({ ids, reboots, onDone }: CommandOptions & { reboots: boolean }) => {
      const count = ids.length
      // Becomes part of the translation keys: with `reboots` set, the success message is
      // `devices.toast.rebootStarted`.
      const command = reboots ? 'reboot' : 'reload'
      runCommand({
        send: () => reprovisionDevices(pbxId, ids, { reboots }),
        successToast: {
          message: t(`devices.toast.${command}Started`),
          description: t(`devices.toast.${command}StartedDescription`, { count }),
        },
        errorToast: {
          title: t(`devices.toast.${command}Failed`),
          getDescription: () => t(`devices.toast.${command}FailedDescription`, { count }),
        },
        onDone,
      })
    },

    setFirmware: ({ ids, version, onDone }: CommandOptions & { version: string }) =>
      runCommand({
        // `setDesiredFirmware` reports failed phones as a number instead of rejecting. Throwing
        // here turns even a partial failure into the error toast and keeps `onDone` from running.
        send: async () => {
          const failedCount = await setDesiredFirmware(pbxId, ids, version)
          if (failedCount > 0) throw new FirmwareUpdateError(failedCount)
        },
        successToast: {
          message: t('devices.toast.firmwareSet'),
          description: t('devices.toast.firmwareSetDescription', { count: ids.length }),
        },
        errorToast: {
          title: t('devices.toast.firmwareFailed'),
          // If 2 of 5 phones fail, the count is 2. If the request itself fails, no number is known
          // and all 5 are reported.
          getDescription: failure =>
            t('devices.toast.firmwareFailedDescription', {
              count: failure instanceof FirmwareUpdateError ? failure.count : ids.length,
            }),
        },
        onDone,
      }),

    // Takes no ids, so its texts have no count. `onSettled` also runs after a failure, unlike
    // `onDone`.
    rebuild: ({ reboots, onSettled }: { reboots: boolean; onSettled: () => void }) => {
      const command = reboots ? 'rebuildReboot' : 'rebuild'
      runCommand({
        send: () => rebuildDevices(pbxId, { reboots }),
        successToast: {
          message: t(`devices.toast.${command}Started`),
          description: t(`devices.toast.${command}StartedDescription`),
        },
        errorToast: {
          title: t(`devices.toast.${command}Failed`),
          getDescription: () => t(`devices.toast.${command}FailedDescription`),
        },
        onSettled,
      })
    },
  }
}

class FirmwareUpdateError extends Error {
  constructor(readonly count: number) {
    super(`${count} phones failed to update their firmware`)
  }
}
