import { useQuery } from '@tanstack/react-query'
import { useMemo, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { getChangedFields } from '@/core/formats/deep-equal'
import { changeRecord } from '@/core/records/changes'
import { allPhoneNumbersQuery } from '@/core/records/phone-numbers'
import { ExtensionType } from '@/core/service/extension-records'
import { isStaffOrSuperuser } from '@/core/session/roles'
import { getApiFamilies } from '@/core/session/use-api'
import { useUserSession } from '@/core/session/use-user-session'
import { systemSettingsQuery } from '@/core/settings/system-settings'
import { ExtensionFormLayout } from '../extension-form-layout'
import { getExtensionFormDefinition } from '../form-definitions'
import { createRandomPin } from '../random-pin'
import { useExtensionForm } from '../use-extension-form'
import { useProposedExtensionNumber } from '../use-proposed-number'
import { findCallerIdOption, getCallerIdOptions, getInitialCallerId } from './caller-id'
import { FindMeSection } from './find-me-section'
import { assignableUserProfilesQuery } from './line-queries'
import { LineTechnicalDetailsSection } from './line-technical-details-section'
import {
  getAssignedProfileId,
  type LineExtensionDetails,
  type LineFormValues,
  toLineExtensionBody,
  toLineFormValues,
} from './line-values'
import { LineVoicemailSection } from './line-voicemail-section'
import { LineMainSection } from './main-section'
import { LineOptionsSection } from './options-section'
import { validateOtherLineFields, validateRequiredLineFields } from './validate-line'

const KIND = getExtensionFormDefinition('line')
const CREATE_ANOTHER_BUTTON = 'another'

interface LineFormProps {
  pbxId: number
  /** The stored line, or `undefined` for a new one. */
  extension: LineExtensionDetails | undefined
}

/** The form for a line. After "Save & Create Another", a new form is mounted. */
export function LineForm(props: LineFormProps) {
  const [formCount, setFormCount] = useState(0)
  return (
    <SingleLineForm
      key={formCount}
      {...props}
      isNext={formCount > 0}
      onCreateAnother={() => setFormCount(formCount + 1)}
    />
  )
}

interface SingleLineFormProps extends LineFormProps {
  isNext: boolean
  onCreateAnother: () => void
}

function SingleLineForm({ pbxId, extension, isNext, onCreateAnother }: SingleLineFormProps) {
  const { t } = useTranslation()
  const isStaff = useUserSession(session => isStaffOrSuperuser(session.userRoles))
  const number = useProposedExtensionNumber(pbxId, KIND, !extension)
  const [pin] = useState(createRandomPin)
  const { data: settings } = useQuery(systemSettingsQuery(pbxId))
  const { data: numbers, errorUpdateCount } = useQuery(allPhoneNumbersQuery(pbxId))
  const { data: profiles } = useQuery(assignableUserProfilesQuery(pbxId))

  const unnamed = t('extensions.columns.number')
  const callerIds = useMemo(() => numbers && getCallerIdOptions(numbers, unnamed), [numbers, unnamed])
  const toFormValues = (line: LineExtensionDetails | undefined) => {
    const stored = line && (line.outbound_external_callerid ?? '')
    return toLineFormValues(line, {
      number,
      pin,
      profileId: getAssignedProfileId(line, profiles),
      callerId: callerIds
        ? getInitialCallerId(callerIds, stored, settings?.default_caller_id)
        : (stored ?? ''),
      timeZone: settings?.default_time_zone,
      areaCode: settings?.default_area_code,
    })
  }
  const isCallerIdGone = (line: LineExtensionDetails) =>
    callerIds !== undefined && !findCallerIdOption(callerIds, line.outbound_external_callerid ?? '')
  const form = useExtensionForm({
    pbxId,
    kind: KIND,
    extension,
    toFormValues,
    requiredNotice: t('extensions.edit.line.requiredFields'),
    checkRequired: values => validateRequiredLineFields(t, values),
    check: values => validateOtherLineFields(t, values, callerIds),
    create: values => {
      const { name, number: enteredNumber } = values
      const line = {
        type: ExtensionType.Line,
        name: name.trim(),
        number: enteredNumber.trim(),
        ...(values.assigned_voip_profile_id !== null && {
          assigned_voip_profile_id: values.assigned_voip_profile_id,
        }),
        location_id: values.location_id,
        outbound_external_callerid: values.outbound_external_callerid || null,
      }
      return changeRecord('extension', getApiFamilies().extensions.createLine(pbxId, line))
    },
    update: (id, values, { current, storedValues }) => {
      const toBody = (lineValues: LineFormValues) => toLineExtensionBody(lineValues, { current, isStaff })
      const stored = storedValues && toBody(storedValues)
      // The form has asked the user to save the caller ID that it shows instead.
      if (stored && current && isCallerIdGone(current)) delete stored.outbound_external_callerid
      const line = getChangedFields(stored ?? {}, toBody(values))
      return changeRecord('extension', getApiFamilies().extensions.updateExtension(id, line))
    },
    otherButtons: { [CREATE_ANOTHER_BUTTON]: { onSaved: onCreateAnother } },
  })
  return (
    <ExtensionFormLayout
      kind={KIND}
      extension={extension}
      form={form}
      saveLabel={t(extension ? 'extensions.edit.saveChanges' : 'extensions.edit.line.createButton')}
      otherSaveButtons={
        extension
          ? []
          : [{ value: CREATE_ANOTHER_BUTTON, label: t('extensions.edit.line.saveAndCreateAnother') }]
      }
      details={isStaff && extension && <LineTechnicalDetailsSection pbxId={pbxId} line={extension} />}
    >
      <LineMainSection
        form={form}
        pbxId={pbxId}
        line={extension}
        isStaff={isStaff}
        shouldFocusName={isNext}
      />
      <FindMeSection form={form} />
      <LineOptionsSection
        form={form}
        callerIds={callerIds}
        haveCallerIdsFailed={errorUpdateCount > 0}
        isStaff={isStaff}
        // The stored caller ID is no longer a number of the PBX.
        isCallerIdGone={
          extension !== undefined &&
          form.changes.outbound_external_callerid === undefined &&
          isCallerIdGone(extension)
        }
      />
      <LineVoicemailSection form={form} pbxId={pbxId} />
    </ExtensionFormLayout>
  )
}
