import { useQueries, useQuery } from '@tanstack/react-query'
import { useTranslation } from 'react-i18next'
import { readServiceErrorMessage } from '@/core/cache/failures'
import { allExtensionsQuery, virtualFaxMachinesQuery } from '@/core/records/extensions'
import type { StaffPbxRecord } from '@/core/service/staff-pbx-settings'
import type { StaffPbxSystemSettings } from '@/core/service/system-settings'
import {
  allProviderGatewaysQuery,
  phoneNumberRecordByNumberQuery,
  serverGroupsQuery,
} from './pbx-settings-queries'

type Label = 'providerGateways' | 'serverGroups' | 'phoneNumbers' | 'virtualFaxes' | 'alert911Options'

export type PbxSettingsOptions = ReturnType<typeof usePbxSettingsOptions>

/** Fetches the options for the fields of the form. */
export function usePbxSettingsOptions(pbxId: number, pbx: StaffPbxRecord, settings: StaffPbxSystemSettings) {
  const { t } = useTranslation()
  const inUse = [
    pbx.provider_gateway_id,
    pbx.emergency_provider_gateway_id,
    pbx.international_provider_gateway_id,
  ].filter(id => id !== null)
  const gateways = useQuery(allProviderGatewaysQuery(inUse))
  const serverGroups = useQuery(serverGroupsQuery())
  const extensions = useQuery(allExtensionsQuery(pbxId))
  const faxMachines = useQuery(virtualFaxMachinesQuery(pbxId))
  const numbers = useQueries({
    queries: [settings.default_caller_id, settings.default_send_fax_number].map(number => ({
      ...phoneNumberRecordByNumberQuery(pbxId, number ?? ''),
      enabled: Boolean(number),
    })),
  })
  const failures = [
    formatFailure('providerGateways', gateways.error),
    formatFailure('serverGroups', serverGroups.error),
    formatFailure('phoneNumbers', numbers.find(({ error }) => error)?.error),
    formatFailure('virtualFaxes', faxMachines.error),
    formatFailure('alert911Options', extensions.error),
  ].filter(failure => failure !== undefined)
  return { pbx, gateways, serverGroups, extensions, faxMachines, failures }

  function formatFailure(label: Label, failure: unknown): string | undefined {
    if (!failure) return undefined
    const reason = readServiceErrorMessage(failure) ?? t('pbxSettings.partialLoadWarning.unknownError')
    return `${t(`pbxSettings.partialLoadWarning.labels.${label}`)}: ${reason}`
  }
}
