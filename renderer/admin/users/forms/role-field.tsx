/*
 * Renders the role dropdown with a help link and a warning, and covers the states in which no role
 * can be chosen. The options appear only when all queries have data. If the loaded data yields no
 * options, a disabled input takes the place of the dropdown. The value is the id of a role record,
 * and null stands for the first item, which names no selectable role.
 */
import { CircleHelp } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { deployment } from '@/core/platform/deployment'
import { getRoleInfo } from '@/core/session/roles'
import { useUserSession } from '@/core/session/use-user-session'
import { ButtonVariant, VantriButton } from '@/ui/button/vantri-button'
import { Field } from '@/ui/fields/field'
import { VantriInput } from '@/ui/fields/vantri-input'
import { QueryContent, type QueryContentProps } from '@/ui/placeholder/query-content'
import { Dropdown } from '@/ui/select/dropdown'
import styles from './account-fields.module.css'
import type { UserRoleOption } from './roles'

/**
 * Derived from `QueryContent`, so the two stay compatible and the type of the data doesn't matter
 * here.
 */
type RoleQuery = QueryContentProps<unknown>['query']

interface RoleFieldProps {
  /** The queries that load the options. */
  queries: readonly [RoleQuery, ...RoleQuery[]]
  /**
   * Computed by the caller from the data of the queries, so it is also empty while they load.
   */
  options: readonly UserRoleOption[]
  value: number | null
  onChange: (roleId: number | null) => void
  /**
   * Any string marks the field as invalid, even an empty one. Pass `undefined` if there is no
   * error.
   */
  error: string | undefined
  /** The user's role if it is not an option. It is kept until another one is selected. */
  unlistedRole?: string | undefined
}

/** Selects the role of a user, which applies to all of their PBXs. */
export function RoleField({ queries, options, value, onChange, error, unlistedRole }: RoleFieldProps) {
  const { t } = useTranslation()
  // Only decides whether the retry button appears when there are no options.
  const isStaff = useUserSession(session => getRoleInfo(session.userRoles).isVantriStaff)
  // With `||`, an empty role name also falls back to the placeholder. A role such as "Fax clerk"
  // becomes the label of the null item.
  const noneLabel = unlistedRole || t('users.form.field.rolePlaceholder')
  // `QueryContent` gets the first query that still lacks data, so with one loaded and one pending
  // query the pending one is shown. If none lacks data, it gets `queries[0]`, which the tuple type
  // guarantees to exist. The retry button refetches only that first query, so the order of the
  // queries matters.
  return (
    <Field.Root data-wide invalid={error !== undefined}>
      <div className={styles.roleLabel}>
        <Field.Label>{t('users.form.field.role')}</Field.Label>
        <a
          href={deployment.links.userRoles}
          target="_blank"
          rel="noopener noreferrer"
          title={t('users.form.field.roleHelpLink')}
          aria-label={t('users.form.field.roleHelpLink')}
        >
          <CircleHelp size={16} aria-hidden />
        </a>
      </div>
      <QueryContent query={queries.find(({ data }) => data === undefined) ?? queries[0]} layout="alert">
        {() =>
          options.length > 0 ? (
            <Dropdown<number | null>
              items={[
                { value: null, content: noneLabel },
                ...options.map(({ id, name }) => ({ value: id, content: name })),
              ]}
              selectedValue={value}
              onSelect={onChange}
            />
          ) : (
            <>
              <VantriInput disabled value={t('users.form.field.roleUnavailable')} />
              {isStaff && (
                <VantriButton
                  size="sm"
                  variant={ButtonVariant.Default_200}
                  onClick={() => void queries[0].refetch()}
                >
                  {t('users.edit.retryLoadingRoles')}
                </VantriButton>
              )}
            </>
          )
        }
      </QueryContent>
      <Field.ErrorText>{error}</Field.ErrorText>
      <Field.HelperText>{t('users.form.field.roleWarning')}</Field.HelperText>
    </Field.Root>
  )
}
