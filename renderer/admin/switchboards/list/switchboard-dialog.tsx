/*
 * Shows one form for both creating a switchboard and editing its name, number and directory
 * setting. Saving an existing one sends just the changed fields. Creating takes two requests that
 * depend on each other: first the extension, then an empty drawing stored under its id. The new id
 * travels back through the form's save result to `onCreated`, while an edit yields `undefined` and
 * only closes the dialog.
 */
import { useMemo } from 'react'
import { useTranslation } from 'react-i18next'
import { isNotFoundError } from '@/core/cache/failures'
import { createRecordOnce } from '@/core/http/create-once'
import { unwrapResponse } from '@/core/http/unwrap-response'
import { noop } from '@/core/page/noop'
import { changeRecord, invalidateRecords } from '@/core/records/changes'
import { ExtensionType, toNumericFlag } from '@/core/service/extension-records'
import type { Extension } from '@/core/service/extensions'
import { getApiFamilies } from '@/core/session/use-api'
import { FormDialog } from '@/ui/dialog/form-dialog'
import { FormField } from '@/ui/fields/form-field'
import { useRecordForm } from '@/ui/fields/record-form'
import { VantriInput } from '@/ui/fields/vantri-input'
import { Dropdown } from '@/ui/select/dropdown'
import { convertFlowToRouting } from '../flow/write-routing'

interface SwitchboardDialogProps {
  pbxId: number
  /** `undefined` to create a switchboard. */
  extension: Extension | undefined
  open: boolean
  onClose: () => void
  /**
   * Called with the id of the new extension, after `onClose`. Edits don't call it.
   */
  onCreated: (extensionDialPlan: number) => void
}

/**
 * The number stays text, so leading zeros survive from the input to the request.
 */
interface Values {
  name: string
  number: string
  isOmitted: boolean
}

export function SwitchboardDialog({ pbxId, extension, open, onClose, onCreated }: SwitchboardDialogProps) {
  const { t } = useTranslation()
  const getNumberError = (number: string) => {
    const errorKey = checkNumber(number)
    return errorKey && t(`switchboard.create.${errorKey}`)
  }
  // The second type parameter is the result of saving: an id after creating, `undefined` after
  // editing. The memo keeps `saved` the same object until another extension is passed in.
  const form = useRecordForm<Values, number | undefined>({
    saved: useMemo(
      () => ({
        name: extension?.name ?? '',
        number: extension?.number ?? '',
        isOmitted: Boolean(extension?.omit_from_directory),
      }),
      [extension],
    ),
    // Checks the trimmed texts because those are what gets sent. A name of spaces alone counts as
    // missing.
    validate: ({ name, number }) => ({
      name: name.trim() ? undefined : t('switchboard.create.nameRequiredDescription'),
      number: getNumberError(number.trim()),
    }),
    save: (values, changes) =>
      extension ? changeExtension(extension.id, changes) : createSwitchboard(pbxId, values),
    onSaved: created => {
      onClose()
      // Compares with `undefined` to tell a creation from an edit.
      if (created !== undefined) onCreated(created)
    },
  })
  const { values, change } = form
  return (
    <FormDialog
      form={form}
      open={open}
      onClose={onClose}
      title={t(extension ? 'switchboard.list.edit.title' : 'switchboard.create.dialogTitle')}
      saveLabel={t(extension ? 'switchboard.list.edit.submit' : 'switchboard.create.submitButton')}
      cancelLabel={t('switchboard.list.edit.cancel')}
    >
      <FormField label={t('switchboard.list.edit.nameLabel')} error={form.getError('name')} required>
        <VantriInput
          autoComplete="off"
          placeholder={t('switchboard.list.edit.namePlaceholder')}
          value={values.name}
          onChange={event => change({ name: event.currentTarget.value })}
        />
      </FormField>
      <FormField label={t('switchboard.list.edit.numberLabel')} error={form.getError('number')} required>
        <VantriInput
          autoComplete="off"
          inputMode="numeric"
          placeholder={t('switchboard.list.edit.numberPlaceholder')}
          value={values.number}
          onChange={event => change({ number: event.currentTarget.value })}
        />
      </FormField>
      <FormField label={t('switchboard.list.edit.omitFromDirectoryLabel')}>
        <Dropdown
          items={[
            { value: false, content: t('switchboard.list.edit.omitNo') },
            { value: true, content: t('switchboard.list.edit.omitYes') },
          ]}
          selectedValue={values.isOmitted}
          onSelect={isOmitted => change({ isOmitted })}
        />
      </FormField>
    </FormDialog>
  )
}

/**
 * Expects trimmed text and returns the last part of a translation key, or `undefined` if the
 * number is valid. Empty text, "-5" and "1 0" fail the digit test. "99" and "100000" are out of
 * range, while "0", "100" and "99999" pass. Zeros in front don't count, so "00100" passes as 100.
 */
function checkNumber(number: string): 'invalidNumberDescription' | 'invalidNumberRange' | undefined {
  if (!/^\d+$/.test(number)) return 'invalidNumberDescription'
  const value = Number(number)
  return value === 0 || (value >= 100 && value <= 99_999) ? undefined : 'invalidNumberRange'
}

/** Sends only the changed fields, because a colleague may have changed the others. */
async function changeExtension(id: number, { name, number, isOmitted }: Partial<Values>): Promise<undefined> {
  // The comparisons with `undefined` let falsy values through: changing `isOmitted` to false must
  // still be sent. That change alone produces a body with only `omit_from_directory`.
  const body = {
    ...(name !== undefined && { name: name.trim() }),
    ...(number !== undefined && { number: number.trim() }),
    ...(isOmitted !== undefined && { omit_from_directory: toNumericFlag(isOmitted) }),
  }
  await changeRecord('extension', getApiFamilies().extensions.updateExtension(id, body))
}

async function createSwitchboard(pbxId: number, { name, number, isOmitted }: Values): Promise<number> {
  const { extensions, switchboard } = getApiFamilies()
  const extension = {
    pbx_id: pbxId,
    name: name.trim(),
    number: number.trim(),
    omit_from_directory: isOmitted,
  }
  // Becomes true only once the drawing was stored in this call. It stays false if the extension
  // came from `findEqual`, which says nothing about its drawing.
  let hasDrawing = false
  const { id } = await createRecordOnce({
    key: ['switchboard', extension],
    // The extension comes first because the drawing refers to its id.
    create: async () => {
      const created = await changeRecord('extension', extensions.createExtensionDialPlan(extension))
      await createDrawing(created.id)
      hasDrawing = true
      return created
    },
    // The search may match more than the exact number. If a search for 101 also returned 1012, the
    // filter would drop it.
    findEqual: async () => {
      const query = { pbx_id: pbxId, type: ExtensionType.Switchboard, search: extension.number }
      const { results } = unwrapResponse(await extensions.getExtensions(query))
      return results.filter(other => other.number === extension.number)
    },
  })
  // An extension found again may lack its drawing, so it's looked up and created if it doesn't
  // exist. Other failures of the lookup don't lead to a new drawing, which could collide with an
  // existing one.
  if (!hasDrawing && isNotFoundError(await switchboard.getSwitchboard(id))) await createDrawing(id)
  // The next page needs the name of the new extension.
  await invalidateRecords('extension')
  return id
}

/** Creates an empty drawing. If the service rejects it, the extension is deleted, so that its number is free again. */
async function createDrawing(extensionId: number): Promise<void> {
  const { extensions, switchboard } = getApiFamilies()
  // With no nodes there is nothing to reject, so the conversion can't throw. The result has an
  // empty array for each kind in `ROUTING_KIND_ORDER` except the start node.
  const empty = convertFlowToRouting({ nodes: [], edges: [] }, [])
  const response = await switchboard.createSwitchboard({
    extension_dial_plan: extensionId,
    json_data: [empty],
  })
  // A failure with status 0 leaves the extension in place, and `createSwitchboard` can still add
  // the drawing if it finds the extension again. A failed deletion is ignored, so that the caller
  // gets the error of the drawing from `unwrapResponse` below.
  if (!response.ok && response.status > 0) {
    await changeRecord('extension', extensions.deleteExtension(extensionId)).catch(noop)
  }
  unwrapResponse(response)
}
