import { useQuery } from '@tanstack/react-query'
import { useTranslation } from 'react-i18next'
import { Link, Navigate, useParams } from 'react-router'
import { isNotFoundError } from '@/core/cache/failures'
import { extensionQuery } from '@/core/records/extensions'
import { ExtensionType } from '@/core/service/extension-records'
import type { ExtensionDetails, ExtensionDetailsOf } from '@/core/service/extensions'
import { isStaffOrSuperuser } from '@/core/session/roles'
import { useUserSession } from '@/core/session/use-user-session'
import { EmptyState } from '@/ui/placeholder/empty-state'
import { QueryContent } from '@/ui/placeholder/query-content'
import { getExtensionListPath } from './extension-kinds'
import { BackToExtensionsLink } from './forms/back-to-list-link'
import { CallQueueForm } from './forms/call-queue/call-queue-form'
import { ConferenceRoomForm } from './forms/conference-room-form'
import { EXTENSION_FORM_DEFINITIONS, type ExtensionFormDefinition } from './forms/form-definitions'
import { LineForm } from './forms/line/line-form'
import { RingGroupForm } from './forms/ring-group-form'
import { SharedVoicemailForm } from './forms/shared-voicemail-form'
import { VirtualFaxForm } from './forms/virtual-fax/virtual-fax-form'

/** The page with the form for an existing or a new extension. Its kind is part of the address. */
export function ExtensionPage() {
  const { t } = useTranslation()
  const pbxId = useUserSession(session => session.pbxId)
  const isStaff = useUserSession(session => isStaffOrSuperuser(session.userRoles))
  const { type = '', extensionId = '' } = useParams()
  const kind = EXTENSION_FORM_DEFINITIONS.find(({ slug }) => slug === type)
  if (pbxId === undefined) return null
  if (!kind) {
    return (
      <EmptyState
        title={type}
        description={t('extensions.placeholder.notImplemented', { typeLabel: type.toLowerCase() })}
        action={
          <Link to={getExtensionListPath('lines')}>
            {t('extensions.placeholder.backToList', { listLabel: t('extensions.viewModes.extensions') })}
          </Link>
        }
      />
    )
  }
  // Only staff can add lines.
  if (extensionId === 'new' && kind.type === ExtensionType.Line && !isStaff) {
    return <Navigate to={getExtensionListPath(kind.view)} replace />
  }
  if (extensionId === 'new') return <ExtensionForm key={kind.slug} pbxId={pbxId} kind={kind} />
  if (!/^\d+$/.test(extensionId))
    return <FormUnavailable kind={kind} title={t('extensions.edit.loadFailed')} />
  return <ExistingExtension key={extensionId} pbxId={pbxId} kind={kind} extensionId={Number(extensionId)} />
}

interface ExistingExtensionProps {
  pbxId: number
  kind: ExtensionFormDefinition
  extensionId: number
}

function ExistingExtension({ pbxId, kind, extensionId }: ExistingExtensionProps) {
  const { t } = useTranslation()
  const extension = useQuery(extensionQuery(pbxId, extensionId))
  const title = t('extensions.edit.loadFailed')
  return (
    <>
      {!extension.data && !isNotFoundError(extension.error) && <BackToExtensionsLink kind={kind} />}
      <QueryContent
        query={extension}
        errorTitle={title}
        notFound={<FormUnavailable kind={kind} title={title} />}
      >
        {loadedExtension => {
          if (loadedExtension.pbx && loadedExtension.pbx.id !== pbxId) {
            return (
              <FormUnavailable
                kind={kind}
                title={t('extensions.edit.wrongPbx')}
                description={t('extensions.edit.wrongPbxDescription')}
              />
            )
          }
          if (loadedExtension.type !== kind.type) {
            return <FormUnavailable kind={kind} title={t(`extensions.edit.${kind.texts}.notType`)} />
          }
          return <ExtensionForm pbxId={pbxId} kind={kind} extension={loadedExtension} />
        }}
      </QueryContent>
    </>
  )
}

interface ExtensionFormProps {
  pbxId: number
  kind: ExtensionFormDefinition
  /** The stored extension. Missing for a new one. */
  extension?: ExtensionDetails
}

function ExtensionForm({ pbxId, kind, extension }: ExtensionFormProps) {
  switch (kind.type) {
    case ExtensionType.Line:
      return <LineForm pbxId={pbxId} extension={narrow(extension, kind.type)} />
    case ExtensionType.RingGroup:
      return <RingGroupForm pbxId={pbxId} extension={narrow(extension, kind.type)} />
    case ExtensionType.CallQueue:
      return <CallQueueForm pbxId={pbxId} extension={narrow(extension, kind.type)} />
    case ExtensionType.ConferenceRoom:
      return <ConferenceRoomForm pbxId={pbxId} extension={narrow(extension, kind.type)} />
    case ExtensionType.VirtualFax:
      return <VirtualFaxForm pbxId={pbxId} extension={narrow(extension, kind.type)} />
    case ExtensionType.SharedVoicemail:
      return <SharedVoicemailForm pbxId={pbxId} extension={narrow(extension, kind.type)} />
  }
}

function narrow<Type extends ExtensionType>(
  extension: ExtensionDetails | undefined,
  type: Type,
): ExtensionDetailsOf<Type> | undefined {
  const isOfType = (candidate: ExtensionDetails): candidate is ExtensionDetailsOf<Type> =>
    candidate.type === type
  return extension && isOfType(extension) ? extension : undefined
}

interface FormUnavailableProps {
  kind: ExtensionFormDefinition
  title: string
  description?: string | undefined
}

function FormUnavailable({ kind, title, description }: FormUnavailableProps) {
  const { t } = useTranslation()
  return (
    <EmptyState
      title={title}
      description={description}
      action={
        <Link to={getExtensionListPath(kind.view)}>
          {t('extensions.edit.backToList', { listLabel: t(kind.listLabel) })}
        </Link>
      }
    />
  )
}
