import { useQuery } from '@tanstack/react-query'
import type { TFunction } from 'i18next'
import { useTranslation } from 'react-i18next'
import { showErrorToast } from '@/core/announcements/toasts'
import { INVALID_LOCAL_AREA_CODES } from '@/core/formats/area-codes'
import { formatPhoneNumberLocal } from '@/core/formats/phone-numbers'
import { allExtensionsQuery, virtualFaxMachinesQuery } from '@/core/records/extensions'
import { allPhoneNumbersQuery } from '@/core/records/phone-numbers'
import { playlistsQuery } from '@/core/records/playlists'
import type { PhoneNumber } from '@/core/service/phone-numbers'
import type { SystemSettings } from '@/core/service/system-settings'
import { DetailSection } from '@/ui/card/detail-section'
import { FormField } from '@/ui/fields/form-field'
import { TextField } from '@/ui/fields/form-fields'
import { includeStoredOption } from '@/ui/fields/include-stored-option'
import { RecordSelectField } from '@/ui/fields/record-field'
import { type RecordFormState, useRecordForm } from '@/ui/fields/record-form'
import { VantriInput } from '@/ui/fields/vantri-input'
import { isSelectedPlaylistUnplayable, PlaylistField } from '../extensions/sound-fields'
import { useSaveSystemSettings } from './save-settings'
import { type CommonSettingsTabProps, SettingsTabLayout } from './settings-tab-layout'
import styles from './system-settings.module.css'

const MIN_AREA_CODE = 200
const MAX_AREA_CODE = 998

interface DefaultsValues {
  default_area_code: string
  default_caller_id: string | null
  default_send_fax_number: string | null
  default_fax_extension: number | null
  default_emergency_name: string
  alert_911: string | null
  default_hold_music_playlist: number | null
}

export function useDefaultSettingsForm(pbxId: number, settings: SystemSettings) {
  const { t } = useTranslation()
  const save = useSaveSystemSettings(pbxId)
  const { data: playlists } = useQuery(playlistsQuery(pbxId))
  const saved = toValues(settings)
  return useRecordForm<DefaultsValues>({
    saved,
    validate: ({ default_area_code, default_hold_music_playlist: playlist }) => ({
      default_area_code: checkAreaCode(t, default_area_code),
      default_hold_music_playlist:
        playlist !== saved.default_hold_music_playlist && isSelectedPlaylistUnplayable(playlists, playlist)
          ? t('systemSettings.defaults.playlistEmptyError')
          : undefined,
    }),
    save: (_values, { alert_911, ...changes }) =>
      save({ ...changes, ...(alert_911 !== undefined && { alert_911: alert_911 ?? '' }) }),
  })
}

/** Converts empty strings to `null` where a field has options, so that none is selected. */
function toValues(settings: SystemSettings): DefaultsValues {
  return {
    default_area_code: settings.default_area_code ?? '',
    default_caller_id: settings.default_caller_id || null,
    default_send_fax_number: settings.default_send_fax_number || null,
    default_fax_extension: settings.default_fax_extension,
    default_emergency_name: settings.default_emergency_name ?? '',
    alert_911: settings.alert_911 || null,
    default_hold_music_playlist: settings.default_hold_music_playlist,
  }
}

interface DefaultSettingsTabProps extends CommonSettingsTabProps {
  form: RecordFormState<DefaultsValues>
  pbxId: number
  settings: SystemSettings
}

/** The defaults of the PBX for calls, faxes, emergency calls and hold music. */
export function DefaultSettingsTab({ form, pbxId, settings, ...tabState }: DefaultSettingsTabProps) {
  const { t } = useTranslation()
  const saved = toValues(settings)
  const numbers = useQuery(allPhoneNumbersQuery(pbxId))
  const extensions = useQuery(allExtensionsQuery(pbxId))
  const faxMachines = useQuery(virtualFaxMachinesQuery(pbxId))
  const loadingLabel = t('systemSettings.common.loading')
  const selectLabel = t('systemSettings.common.selectOption')

  const getNumberOptions = (stored: string | null) => ({
    ...numbers,
    data:
      numbers.data &&
      includeStoredOption(
        numbers.data.filter(({ number }) => number).map(toOption),
        stored,
        formatPhoneNumberLocal(stored ?? ''),
      ),
  })
  const alertOptions = extensions.data?.map(({ uuid, name, number }) => ({
    id: uuid,
    label: name,
    searchText: number,
  }))

  const submit = () => {
    void form.submit()
    if (form.isComplete) return
    const isAboutAreaCode = checkAreaCode(t, form.values.default_area_code) !== undefined
    const message = isAboutAreaCode ? 'toast.validationError' : 'defaults.playlistEmptyError'
    showErrorToast({ message: t(`systemSettings.${message}`) })
  }
  return (
    <SettingsTabLayout {...tabState} name="defaults" form={form} onSubmit={submit}>
      <DetailSection title={t('systemSettings.defaults.voiceTitle')}>
        <div className={styles.fields}>
          <TextField
            form={form}
            name="default_area_code"
            label={t('systemSettings.defaults.defaultAreaCode')}
            inputMode="numeric"
            maxLength={3}
            required
          />
          <RecordSelectField
            form={form}
            name="default_caller_id"
            label={t('systemSettings.defaults.defaultCallerId')}
            options={getNumberOptions(saved.default_caller_id)}
            selectedLabel={formatPhoneNumberLocal(form.values.default_caller_id ?? '')}
            noneLabel={selectLabel}
          />
        </div>
      </DetailSection>
      <DetailSection title={t('systemSettings.defaults.faxTitle')}>
        <div className={styles.fields}>
          <RecordSelectField
            form={form}
            name="default_send_fax_number"
            label={t('systemSettings.defaults.defaultFaxNumber')}
            options={getNumberOptions(saved.default_send_fax_number)}
            selectedLabel={formatPhoneNumberLocal(form.values.default_send_fax_number ?? '')}
            noneLabel={selectLabel}
          />
          <RecordSelectField
            form={form}
            name="default_fax_extension"
            label={t('systemSettings.defaults.defaultVirtualFax')}
            options={{
              ...faxMachines,
              data: faxMachines.data?.map(({ id, name, number }) => ({ id, label: `${name} - ${number}` })),
            }}
            selectedLabel={faxMachines.isLoading ? loadingLabel : undefined}
            noneLabel={selectLabel}
            placeholder={t('systemSettings.defaults.defaultVirtualFaxSearchPlaceholder')}
            emptyMessage={t('systemSettings.defaults.defaultVirtualFaxNoMatches')}
          />
        </div>
      </DetailSection>
      <DetailSection title={t('systemSettings.defaults.emergencyTitle')}>
        <div className={styles.fields}>
          <TextField
            form={form}
            name="default_emergency_name"
            label={t('systemSettings.defaults.emergencyName')}
          />
          <FormField
            label={t('systemSettings.defaults.emergencyNumber')}
            help={t('systemSettings.defaults.emergencyNumberHelp')}
            disabled
          >
            <VantriInput value={settings.default_emergency_number ?? ''} readOnly />
          </FormField>
          <RecordSelectField
            form={form}
            name="alert_911"
            label={t('systemSettings.defaults.emergencyAlert')}
            options={{ ...extensions, data: alertOptions }}
            selectedLabel={extensions.isLoading ? loadingLabel : undefined}
            noneLabel={t('systemSettings.common.none')}
          />
        </div>
      </DetailSection>
      <DetailSection title={t('systemSettings.defaults.holdMusicTitle')}>
        <div className={styles.fields}>
          <PlaylistField
            form={form}
            name="default_hold_music_playlist"
            pbxId={pbxId}
            label={t('systemSettings.defaults.holdMusicPlaylist')}
            noneLabel={selectLabel}
          />
        </div>
      </DetailSection>
    </SettingsTabLayout>
  )
}

function checkAreaCode(t: TFunction, text: string): string | undefined {
  const code = Number.parseInt(text, 10)
  if (!(code >= MIN_AREA_CODE && code <= MAX_AREA_CODE)) return t('systemSettings.defaults.areaCodeRange')
  return INVALID_LOCAL_AREA_CODES.includes(text) ? t('systemSettings.defaults.areaCodeDisallowed') : undefined
}

function toOption({ name, number }: PhoneNumber) {
  const formattedNumber = formatPhoneNumberLocal(number)
  return { id: number, label: name ? `${name} - ${formattedNumber}` : formattedNumber, searchText: number }
}
