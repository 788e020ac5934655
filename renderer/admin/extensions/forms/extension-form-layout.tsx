/*
 * Puts the link to the list, optional details and the form page in a fixed order, and derives the
 * page title from the kind and the extension. Cancelling calls the form's own leave function, so
 * each form must supply one.
 */
import type { ComponentProps, ReactNode } from 'react'
import { useTranslation } from 'react-i18next'
import type { Extension } from '@/core/service/extensions'
import { FormPage } from '@/ui/form-page/form-page'
import { BackToExtensionsLink } from './back-to-list-link'
import type { ExtensionFormDefinition } from './form-definitions'

/**
 * The save label and the other save buttons pass through to the form page untouched.
 */
interface ExtensionFormLayoutProps
  extends Pick<ComponentProps<typeof FormPage>, 'saveLabel' | 'otherSaveButtons'> {
  kind: ExtensionFormDefinition
  extension: Extension | undefined
  form: ComponentProps<typeof FormPage>['form'] & { leave: () => void }
  /** Shown above the form, for details that are not saved with it. */
  details?: ReactNode
  children: ReactNode
}

/** The form of an extension, below a link to the list. */
export function ExtensionFormLayout({
  kind,
  extension,
  form,
  details,
  children,
  ...buttons
}: ExtensionFormLayoutProps) {
  const { t } = useTranslation()
  // An extension with an empty number is named by its id in the edit title. Without an extension,
  // the title is that for adding one.
  const typeLabel = t(kind.label)
  return (
    <>
      <BackToExtensionsLink kind={kind} />
      {details}
      <FormPage
        form={form}
        title={
          extension
            ? t('extensions.edit.breadcrumbEdit', { typeLabel, value: extension.number || extension.id })
            : t('extensions.edit.breadcrumbAdd', { typeLabel })
        }
        cancelLabel={t('extensions.common.cancel')}
        onCancel={form.leave}
        {...buttons}
      >
        {children}
      </FormPage>
    </>
  )
}
