import { useQuery } from '@tanstack/react-query'
import { useMemo, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { omitFields } from '@/core/formats/omit-fields'
import { changeRecord } from '@/core/records/changes'
import { phoneNumbersOfPbxQuery } from '@/core/records/phone-numbers'
import { ExtensionType } from '@/core/service/extension-records'
import { isStaffOrSuperuser } from '@/core/session/roles'
import { getApiFamilies } from '@/core/session/use-api'
import { useUserSession } from '@/core/session/use-user-state'
import { systemSettingsQuery } from '@/core/settings/system-settings'
import { ExtensionFormPage } from '../extension-form-page'
import { getFormKind } from '../form-kinds'
import { createRandomPin } from '../random-pin'
import { useExtensionForm } from '../use-extension-form'
import { useProposedNumber } from '../use-proposed-number'
import { findCallerId, findCallerIdOption, getCallerIdOptions } from './caller-id'
import { FindMeSection } from './find-me-section'
import { LineDetailsSection } from './line-details-section'
import { lineProfilesQuery } from './line-queries'
import { type Line, toLineChanges, toLineValues } from './line-values'
import { MailboxSection } from './mailbox-section'
import { MainSection } from './main-section'
import { OptionsSection } from './options-section'
import { validateLine, validateRequiredFields } from './validate-line'

const KIND = getFormKind('line')
const ANOTHER = 'another'

interface LineFormProps {
  pbxId: number
  /** The stored line, or `undefined` for a new one. */
  extension: Line | undefined
}

/** The form for a line. After "Save & Create Another", a new form is mounted. */
export function LineForm(props: LineFormProps) {
  const [count, setCount] = useState(0)
  return <OneLine key={count} {...props} isNext={count > 0} onAnother={() => setCount(count + 1)} />
}

interface OneLineProps extends LineFormProps {
  isNext: boolean
  onAnother: () => void
}

function OneLine({ pbxId, extension, isNext, onAnother }: OneLineProps) {
  const { t } = useTranslation()
  const isStaff = useUserSession(session => isStaffOrSuperuser(session.userRoles))
  const number = useProposedNumber(pbxId, KIND, !extension)
  const [pin] = useState(createRandomPin)
  const { data: settings } = useQuery(systemSettingsQuery(pbxId))
  const { data: numbers, errorUpdateCount } = useQuery(phoneNumbersOfPbxQuery(pbxId))
  const { data: profiles } = useQuery(lineProfilesQuery(pbxId))

  const unnamed = t('extensions.columns.number')
  const callerIds = useMemo(() => numbers && getCallerIdOptions(numbers, unnamed), [numbers, unnamed])
  const read = (line: Line | undefined) => {
    const stored = line?.outbound_external_callerid ?? ''
    return toLineValues(line, {
      number,
      pin,
      profileId:
        line?.assigned_profile?.id ??
        profiles?.find(({ subject_id: id }) => id === line?.assigned_user?.id)?.id ??
        null,
      callerId: callerIds ? findCallerId(callerIds, stored, settings?.default_caller_id) : stored,
      timeZone: settings?.default_time_zone,
      areaCode: settings?.default_area_code,
    })
  }
  const form = useExtensionForm({
    pbxId,
    kind: KIND,
    extension,
    read,
    requiredNotice: t('extensions.edit.line.requiredFields'),
    checkRequired: values => validateRequiredFields(t, values),
    check: values => validateLine(t, values, callerIds),
    create: values => {
      const { name, number: ownNumber } = values
      const line = {
        type: ExtensionType.Line,
        name: name.trim(),
        number: ownNumber.trim(),
        ...(values.assigned_voip_profile_id !== null && {
          assigned_voip_profile_id: values.assigned_voip_profile_id,
        }),
        location_id: values.location_id,
        outbound_external_callerid: values.outbound_external_callerid || null,
      }
      return changeRecord('extension', getApiFamilies().extensions.createLine(pbxId, line))
    },
    update: (id, values, { current, changes, deletedFields }) => {
      const line = omitFields(toLineChanges(values, { current, changes, isStaff }), deletedFields)
      return changeRecord('extension', getApiFamilies().extensions.updateExtension(id, line))
    },
    otherWays: { [ANOTHER]: { act: onAnother } },
  })
  return (
    <ExtensionFormPage
      kind={KIND}
      extension={extension}
      form={form}
      saveLabel={t(extension ? 'extensions.edit.saveChanges' : 'extensions.edit.line.createButton')}
      otherSaves={
        extension ? [] : [{ value: ANOTHER, label: t('extensions.edit.line.saveAndCreateAnother') }]
      }
      details={isStaff && extension && <LineDetailsSection pbxId={pbxId} line={extension} />}
    >
      <MainSection form={form} pbxId={pbxId} line={extension} isStaff={isStaff} hasFocus={isNext} />
      <FindMeSection form={form} />
      <OptionsSection
        form={form}
        callerIds={callerIds}
        haveCallerIdsFailed={errorUpdateCount > 0}
        isStaff={isStaff}
        // The stored caller ID is no longer a number of the PBX.
        isCallerIdGone={
          extension !== undefined &&
          callerIds !== undefined &&
          form.changes.outbound_external_callerid === undefined &&
          !findCallerIdOption(callerIds, extension.outbound_external_callerid ?? '')
        }
      />
      <MailboxSection form={form} pbxId={pbxId} />
    </ExtensionFormPage>
  )
}
