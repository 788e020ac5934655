// The day and night switches of a PBX, which users can also change from their phones.
import { queryOptions, useMutation } from '@tanstack/react-query'
import { useTranslation } from 'react-i18next'
import { showApiErrorToast } from '@/core/announcements/api-error-toast'
import { showSuccessToast } from '@/core/announcements/toasts'
import { queryClient } from '@/core/cache/query-client'
import { unwrapResponse } from '@/core/http/unwrap-response'
import type { DayNightSwitches, DayNightSwitchField } from '@/core/service/pbxes'
import { getApiFamilies } from '@/core/session/use-api'

const FIELDS: DayNightSwitchField[] = [
  'day_night',
  'day_night_0',
  'day_night_1',
  'day_night_2',
  'day_night_3',
  'day_night_4',
  'day_night_5',
  'day_night_6',
  'day_night_7',
  'day_night_8',
  'day_night_9',
]

/** The codes that users dial to change the numbered switches. */
export const DAY_NIGHT_TOGGLE_CODES = ['*30', '*31', '*32', '*33', '*34', '*35', '*36', '*37', '*38', '*39']
/** The code for the switch that has no number. Nodes use that switch unless a numbered one is selected. */
export const PBX_WIDE_DAY_NIGHT_TOGGLE_CODE = '*3'

/** Refetched whenever the user returns to the page, because a phone may have changed a switch. */
export function dayNightSwitchesQuery(pbxId: number) {
  return queryOptions({
    queryKey: ['dayNight', pbxId],
    queryFn: ({ signal }) => fetchSwitches(pbxId, signal),
    staleTime: 0,
    refetchOnMount: 'always',
    refetchOnWindowFocus: 'always',
  })
}

async function fetchSwitches(pbxId: number, signal?: AbortSignal): Promise<DayNightSwitches> {
  return toSwitches(unwrapResponse(await getApiFamilies().pbxes.getPbx(pbxId, signal && { signal })))
}

function toSwitches(pbx: Partial<DayNightSwitches>): DayNightSwitches {
  const switches = { ...ALL_CLOSED }
  for (const field of FIELDS) if (pbx[field] === '1') switches[field] = '1'
  return switches
}

const ALL_CLOSED: DayNightSwitches = {
  day_night: '0',
  day_night_0: '0',
  day_night_1: '0',
  day_night_2: '0',
  day_night_3: '0',
  day_night_4: '0',
  day_night_5: '0',
  day_night_6: '0',
  day_night_7: '0',
  day_night_8: '0',
  day_night_9: '0',
}

export function isOpen(switches: DayNightSwitches, toggleCode: string | null): boolean {
  return switches[toField(toggleCode)] === '1'
}

function toField(toggleCode: string | null): DayNightSwitchField {
  const index = DAY_NIGHT_TOGGLE_CODES.indexOf(toggleCode ?? PBX_WIDE_DAY_NIGHT_TOGGLE_CODE)
  return FIELDS[index + 1] ?? 'day_night'
}

export function useSetDayNightSwitch(pbxId: number) {
  const { t } = useTranslation()
  return useMutation({
    // Requests run one after the other. Each one sends all switches, so parallel ones would undo each other.
    scope: { id: `day and night of ${pbxId}` },
    mutationFn: async ({ toggleCode, toOpen }: { toggleCode: string | null; toOpen: boolean }) => {
      // The request contains all switches. Reading them first keeps changes that were made from phones.
      const current = await fetchSwitches(pbxId)
      const next = { ...current, [toField(toggleCode)]: toOpen ? '1' : '0' }
      return toSwitches(unwrapResponse(await getApiFamilies().pbxes.turnDayNight(pbxId, next)))
    },
    onSuccess: switches => {
      queryClient.setQueryData(dayNightSwitchesQuery(pbxId).queryKey, switches)
      showSuccessToast({ message: t('switchboard.nodes.dayNight.toastSuccess') })
    },
    onError: failure => showApiErrorToast(failure, { title: t('switchboard.nodes.dayNight.toastFailed') }),
  })
}
