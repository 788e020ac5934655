import { useTranslation } from 'react-i18next'
import { Link } from 'react-router'
import { getExtensionListPath } from '../extension-kinds'
import styles from './extension-forms.module.css'
import type { ExtensionFormDefinition } from './form-definitions'

/** A link to the list of extensions of this kind. */
export function BackToExtensionsLink({ kind }: { kind: ExtensionFormDefinition }) {
  const { t } = useTranslation()
  return (
    <Link className={styles.backLink} to={getExtensionListPath(kind.view)}>
      {t(kind.listLabel)}
    </Link>
  )
}
