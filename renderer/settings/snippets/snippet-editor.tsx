import { X } from 'lucide-react'
import { useId, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { isTextMessageTooLong } from '@/core/formats/text'
import { useUserPbxList } from '@/core/records/user-pbxes'
import { useUserSession } from '@/core/session/use-user-session'
import { IconButton, IconButtonVariant } from '@/ui/button/icon-button'
import { ButtonVariant, VantriButton } from '@/ui/button/vantri-button'
import { SettingsPanel } from '@/ui/card/settings-layout'
import { UnsavedChangesDialog } from '@/ui/dialog/unsaved-changes-dialog'
import { Field } from '@/ui/fields/field'
import { GrowingTextarea } from '@/ui/fields/growing-textarea'
import { Input } from '@/ui/fields/input'
import { TextMessageLengthCounter } from '@/ui/fields/text-message-length'
import { useUnsavedChangesGuard } from '@/ui/fields/use-unsaved-changes-guard'
import { Dropdown } from '@/ui/select/dropdown'
import { closeSnippet, type EditedSnippet, saveAndCloseSnippet } from './open-snippets'
import { readSnippetFieldWithoutMarkup } from './snippet-body'
import styles from './snippet-editor.module.css'
import { SnippetErrorBanner } from './snippet-error-banner'

const MAX_PBXES = 300

export function SnippetEditor({ snippet }: { snippet: EditedSnippet }) {
  const { t } = useTranslation()
  const [draft, setDraft] = useState(snippet)
  const { name, body, pbxId } = draft
  const change = (next: Partial<EditedSnippet>) => setDraft(current => ({ ...current, ...next }))
  const isChanged = name !== snippet.name || body !== snippet.body || pbxId !== snippet.pbxId
  const { blocker } = useUnsavedChangesGuard(isChanged)
  const pbxes = usePbxOptions()
  const nameId = useId()
  const nameHelpId = useId()
  const bodyId = useId()
  return (
    <SettingsPanel className={styles.editor}>
      {snippet.errorMessage && <SnippetErrorBanner message={snippet.errorMessage} fieldId={nameId} />}
      <header className={styles.header}>
        <h2>{t(snippet.id ? 'snippetsSettings.editSnippet' : 'snippetsSettings.newSnippet')}</h2>
        <IconButton
          actionIcon={X}
          variant={IconButtonVariant.Default_100}
          size="sm"
          tooltipText={t('snippetsSettings.cancelEditing')}
          onClick={() => closeSnippet(snippet)}
        />
      </header>
      <form
        className={styles.form}
        onSubmit={event => {
          event.preventDefault()
          void saveAndCloseSnippet(draft)
        }}
      >
        <Field.Root id={nameId} ids={{ helperText: nameHelpId }}>
          <Field.Label>{t('snippetsSettings.shortcut')}</Field.Label>
          <Input
            id={nameId}
            aria-describedby={nameHelpId}
            prefix="#"
            placeholder={t('snippetsSettings.inputPlaceholder')}
            value={name}
            onChange={text => change({ name: text })}
          />
          <Field.HelperText>{t('snippetsSettings.shortcutGuideText')}</Field.HelperText>
        </Field.Root>
        <Field.Root>
          <Field.Label>{t('snippetsSettings.visibility')}</Field.Label>
          <Dropdown
            items={[{ value: null, content: t('snippetsSettings.personal') }, ...pbxes]}
            selectedValue={pbxId}
            onSelect={value => change({ pbxId: value })}
          />
          <Field.HelperText>{t('snippetsSettings.visibilityGuideText')}</Field.HelperText>
        </Field.Root>
        <Field.Root id={bodyId}>
          <Field.Label>{t('snippetsSettings.body')}</Field.Label>
          <div className={styles.body} data-too-long={isTextMessageTooLong(body) || undefined}>
            <GrowingTextarea
              id={bodyId}
              minRows={4}
              maxRows={12}
              aria-invalid={isTextMessageTooLong(body)}
              placeholder={t('snippetsSettings.editBodyInputPlaceholder')}
              value={body}
              onChange={event => change({ body: readSnippetFieldWithoutMarkup(event.currentTarget) })}
            />
          </div>
          <TextMessageLengthCounter text={body} />
        </Field.Root>
        <footer className={styles.footer}>
          <VantriButton variant={ButtonVariant.Default_100} onClick={() => closeSnippet(snippet)}>
            {t('snippetsSettings.vantriButtonCancel')}
          </VantriButton>
          <VantriButton type="submit" disabled={!name || !body || isTextMessageTooLong(body)}>
            {t('snippetsSettings.vantriButtonSave')}
          </VantriButton>
        </footer>
      </form>
      <UnsavedChangesDialog blocker={blocker} />
    </SettingsPanel>
  )
}

/**
 * Returns the user's PBXs as options. The current one comes first, since it may not be among those that were loaded.
 */
function usePbxOptions() {
  const current = useUserSession(session => session.pbx)
  const { data } = useUserPbxList({ limit: MAX_PBXES })
  const others = data?.results.filter(({ id }) => id !== current?.id) ?? []
  return [...(current ? [current] : []), ...others].map(({ id, name }) => ({ value: id, content: name }))
}
