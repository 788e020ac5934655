/*
 * A dialog form that adds an existing user to another PBX, with the settings and groups to use
 * there. The chosen PBX is itself a form value and governs the rest: the membership fields get its
 * id, and the group field appears only once there is one. Saving sends everything in a single
 * mutation, which also shows the toasts.
 */
import { useMutation } from '@tanstack/react-query'
import { useTranslation } from 'react-i18next'
import { showApiErrorToast } from '@/core/announcements/api-error-toast'
import { showSuccessToast } from '@/core/announcements/toasts'
import type { PbxMembershipChanges } from '@/core/service/users'
import { FormDialog } from '@/ui/dialog/form-dialog'
import { useRecordForm } from '@/ui/fields/record-form'
import {
  applySelectionChanges,
  NO_SELECTION_CHANGES,
  type SelectionChanges,
} from '@/ui/fields/selection-changes'
import { getUserErrorToastOptions } from '../user-error-toast-options'
import { addToPbx } from '../users-queries'
import { PbxMembershipFields } from './membership-fields'
import {
  NEW_PBX_MEMBERSHIP_FORM_VALUES,
  type PbxMembershipFormValues,
  toNewPbxMembershipBody,
  validatePbxMembership,
} from './membership-values'
import { PbxField, type PbxFieldValue } from './pbx-field'
import { UserGroupsField } from './user-groups-field'

interface NewMembershipValues extends PbxMembershipFormValues {
  pbx: PbxFieldValue | undefined
  /**
   * Changes relative to an empty selection, not a list of ids. The group field and `save` must
   * both start from `[]` for the result to match what was selected.
   */
  user_groups: SelectionChanges
}

/**
 * Defined outside the component, so `saved` is the same object on each render.
 */
const NO_VALUES: NewMembershipValues = {
  pbx: undefined,
  ...NEW_PBX_MEMBERSHIP_FORM_VALUES,
  user_groups: NO_SELECTION_CHANGES,
}

interface AddUserToPbxDialogProps {
  userId: number
  /** The PBXs that the user already belongs to. */
  pbxIds: readonly number[]
  open: boolean
  onClose: () => void
}

export function AddUserToPbxDialog({ userId, pbxIds, open, onClose }: AddUserToPbxDialogProps) {
  const { t } = useTranslation()
  const addition = useMutation({
    // `pbxId` is split off as the first argument and doesn't become part of the body.
    mutationFn: ({ pbxId, ...settings }: PbxMembershipChanges & { pbxId: number }) =>
      addToPbx(pbxId, { user: userId, ...settings }),
    onSuccess: () => showSuccessToast({ message: t('users.toast.pbxAdded.title') }),
    onError: failure =>
      showApiErrorToast(failure, { title: t('users.toast.error'), ...getUserErrorToastOptions() }),
  })
  const form = useRecordForm({
    saved: NO_VALUES,
    // Adds one rule to the shared ones: a PBX must be selected. A field with `undefined` has no
    // error.
    validate: values => ({
      ...validatePbxMembership(t, values),
      pbx: values.pbx ? undefined : t('users.pbxUserForm.faxNumberSelectPbxFirst'),
    }),
    // Without a PBX, no request is sent. `mutateAsync` returns a promise that rejects on failure,
    // which `mutate` would not give the form. Selecting groups 4 and 7 sends those two ids; with
    // no changes, `user_groups` is left out of the body.
    save: async ({ pbx, user_groups, ...settings }) =>
      pbx &&
      addition.mutateAsync({
        pbxId: pbx.id,
        ...toNewPbxMembershipBody(settings),
        ...(user_groups.size > 0 && { user_groups: applySelectionChanges([], user_groups) }),
      }),
    onSaved: onClose,
  })
  // Its id is the key of the group field, so going from PBX 3 to PBX 5 remounts that field and
  // drops any state it kept for PBX 3.
  const { pbx } = form.values
  return (
    <FormDialog
      open={open}
      maxWidth="32.5rem"
      title={t('users.pbxUserForm.titleAdd')}
      form={form}
      saveLabel={t('users.pbxUserForm.submitAdd')}
      cancelLabel={t('users.pbxUserForm.cancel')}
      onClose={onClose}
    >
      <PbxField
        value={pbx}
        excludedIds={pbxIds}
        // Fax numbers and groups belong to one PBX, so selecting another PBX clears them.
        onChange={next =>
          form.change({ pbx: next, sending_fax_number: '', user_groups: NO_SELECTION_CHANGES })
        }
        error={form.getError('pbx')}
      />
      <PbxMembershipFields form={form} pbxId={pbx?.id} />
      {pbx && (
        <UserGroupsField
          key={pbx.id}
          pbxId={pbx.id}
          groupIds={[]}
          selectionChanges={form.values.user_groups}
          onChange={user_groups => form.change({ user_groups })}
          error={form.getError('user_groups')}
        />
      )}
    </FormDialog>
  )
}
