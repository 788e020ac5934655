import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { INVALID_LOCAL_AREA_CODES } from '@/core/formats/area-codes'
import { DetailSection } from '@/ui/card/detail-section'
import { type FormBinding, SelectField, SwitchField, TextField } from '@/ui/fields/form-fields'
import styles from '../extension-forms.module.css'
import type { CallerIdOption } from './caller-id'
import { CALL_RECORDING_MODES, type LineFormValues } from './line-values'

const CODECS = [
  { value: 'OPUS', content: 'extensions.edit.line.codecOpus' },
  { value: 'PCMU', content: 'extensions.edit.line.codecPcmu' },
  { value: 'G722', content: 'extensions.edit.line.codecG722' },
  { value: 'G729', content: 'extensions.edit.line.codecG729' },
]

interface OptionsSectionProps {
  form: FormBinding<LineFormValues>
  /** `undefined` until the numbers of the PBX have loaded. */
  callerIds: readonly CallerIdOption[] | undefined
  /** Whether the numbers of the PBX failed to load. */
  haveCallerIdsFailed: boolean
  isCallerIdGone: boolean
  isStaff: boolean
}

/** The caller ID of a line, and other options for its calls. */
export function LineOptionsSection({
  form,
  callerIds,
  haveCallerIdsFailed,
  isCallerIdGone,
  isStaff,
}: OptionsSectionProps) {
  const { t } = useTranslation()
  const [hasLeftAreaCode, setHasLeftAreaCode] = useState(false)
  const areaCode = form.values.outbound_local_area_code.trim()
  const isBlocked = hasLeftAreaCode && INVALID_LOCAL_AREA_CODES.includes(areaCode)
  const callerId = form.values.outbound_external_callerid
  const getWarning = () => {
    if (!callerIds) return haveCallerIdsFailed && t('common.genericError')
    if (callerIds.length === 0) return t('extensions.edit.line.outboundCallerIdNoOptions')
    return isCallerIdGone && t('extensions.edit.line.outboundCallerIdMissingSavedValue')
  }
  const warning = getWarning()
  return (
    <DetailSection title={t('extensions.edit.options')}>
      <div className={styles.fields}>
        <TextField
          form={form}
          name="outbound_local_area_code"
          label={t('extensions.edit.line.localAreaCode')}
          inputMode="numeric"
          maxLength={3}
          onBlur={() => setHasLeftAreaCode(true)}
          {...(isBlocked && { error: t('extensions.edit.line.localAreaCodeInvalid', { areaCode }) })}
        />
        <SelectField
          form={form}
          name="outbound_external_callerid"
          label={t('extensions.massEdit.outboundCallerId')}
          items={
            callerIds ?? [
              { value: callerId, content: callerId || (warning ? '' : t('extensions.common.loading')) },
            ]
          }
          disabled={!callerIds?.length}
          help={warning && <span className={styles.warning}>{warning}</span>}
        />
        <SelectField
          form={form}
          name="call_recording"
          label={t('extensions.edit.line.callRecording')}
          items={CALL_RECORDING_MODES.map(value => ({
            value,
            content: t(`extensions.edit.line.callRecordingOptions.${value}`),
          }))}
        />
        {isStaff && (
          <SelectField
            form={form}
            name="preferred_codec"
            label={t('extensions.massEdit.preferredCodec')}
            items={CODECS}
          />
        )}
      </div>
      <div className={styles.switches}>
        <SwitchField form={form} name="omit_from_directory" label={t('extensions.edit.omitFromDirectory')} />
        {isStaff && (
          <>
            <SwitchField form={form} name="t38_device" label={t('extensions.edit.line.dedicatedFax')} />
            <SwitchField
              form={form}
              name="in_call_star_codes_enabled"
              label={t('extensions.edit.line.inCallFeatureCodes')}
            />
          </>
        )}
      </div>
    </DetailSection>
  )
}
