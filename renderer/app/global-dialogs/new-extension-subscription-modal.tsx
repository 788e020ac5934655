import { useMemo, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { usePbxLineExtensions } from '@/core/records/extensions'
import type { Extension } from '@/core/service/extensions'
import { useUserSession } from '@/core/session/use-user-session'
import {
  createTrackedLinesAndLotsActions,
  getTrackedLinesAndLots,
} from '@/core/settings/tracked-lines-and-lots'
import { ExtensionBadge } from '@/ui/badge/extension-badge'
import { setModalState, useModalState } from '@/ui/dialog/modal-state'
import { Field } from '@/ui/fields/field'
import { MenuListItem } from '@/ui/menu/menu-list-item'
import { QueryContent } from '@/ui/placeholder/query-content'
import { Dropdown } from '@/ui/select/dropdown'
import { AddEntryDialogLayout, AddEntryFormLayout } from './add-entry-dialog-layout'

const NO_EXTENSIONS: Extension[] = []

/** Adds a colleague's extension to those that the user watches on this PBX. */
export function NewExtensionSubscriptionModal() {
  const { t } = useTranslation()
  const { open } = useModalState('extensionModal')
  const close = () => setModalState('extensionModal', { open: false })
  return (
    <AddEntryDialogLayout
      open={open}
      onClose={close}
      title={t('newExtensionSubscriptionModal.header')}
      cancelLabel={t('newExtensionSubscriptionModal.cancelButton')}
      saveLabel={t('newExtensionSubscriptionModal.saveButton')}
    >
      {formId => <ExtensionForm id={formId} onDone={close} />}
    </AddEntryDialogLayout>
  )
}

function ExtensionForm({ id, onDone }: { id: string; onDone: () => void }) {
  const { t } = useTranslation()
  const pbxId = useUserSession(session => session.pbxId)
  const lines = usePbxLineExtensions({ pbxId: pbxId ?? 0, options: { enabled: pbxId !== undefined } })
  const candidates = useUntrackedExtensions(lines.data?.results, pbxId)
  const [selected, setSelected] = useState<Extension>()
  const extension = selected ?? candidates[0]
  const save = () => {
    // Closing the dialog before the extensions have loaded would look like a success.
    if (!lines.data) return
    if (extension) {
      const { id: extensionId, name, number, uuid } = extension
      createTrackedLinesAndLotsActions(pbxId).addTrackedExtension({ id: extensionId, name, number, uuid })
    }
    onDone()
  }
  const field = (
    <Field.Root>
      <Field.Label>{t('newExtensionSubscriptionModal.extension')}</Field.Label>
      <Dropdown
        items={candidates.map(value => ({
          value,
          content: (
            <MenuListItem
              primaryText={value.name}
              rightContent={<ExtensionBadge size="sm" extension={value.number} />}
            />
          ),
          selectedLabel: `${value.name} - ${value.number}`,
          searchLabel: `${value.name} ${value.number}`,
        }))}
        selectedValue={extension}
        onSelect={setSelected}
      />
    </Field.Root>
  )
  return (
    <AddEntryFormLayout id={id} onSave={save}>
      {/* The field is rendered while its options load, so that it gets the focus when the dialog opens. */}
      <QueryContent query={lines} loading={field}>
        {() => field}
      </QueryContent>
    </AddEntryFormLayout>
  )
}

function useUntrackedExtensions(lines: Extension[] = NO_EXTENSIONS, pbxId?: number): Extension[] {
  const [tracked] = useState(() => new Set(getTrackedLinesAndLots(pbxId).extensions.map(entry => entry.id)))
  return useMemo(
    () =>
      lines
        .filter(extension => !tracked.has(extension.id))
        .sort((one, other) => one.name.localeCompare(other.name)),
    [lines, tracked],
  )
}
