import { useTranslation } from 'react-i18next'
import { Link } from 'react-router'
import { getListPath } from '../extension-kinds'
import styles from './extension-forms.module.css'
import type { FormKind } from './form-kinds'

/** A link to the list of extensions of this kind. */
export function BackToListLink({ kind }: { kind: FormKind }) {
  const { t } = useTranslation()
  return (
    <Link className={styles.wayBack} to={getListPath(kind.view)}>
      {t(kind.listLabel)}
    </Link>
  )
}
