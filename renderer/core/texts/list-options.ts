/*
 * Builds the options of two lists, with one default each. The labels are translated at the time of
 * the call, so call the functions again after a change of language.
 */
import { appI18n } from './app-i18n'

/**
 * `RECENT` is 0 and therefore falsy, so compare with undefined to find out whether a filter is
 * set.
 */
export const ThreadListFilter = { RECENT: 0, UNREAD: 1 } as const
export type ThreadListFilter = (typeof ThreadListFilter)[keyof typeof ThreadListFilter]

interface ListOption<Value> {
  label: string
  value: Value
  isDefault?: true
}

export function getThreadListOptions(): ListOption<ThreadListFilter>[] {
  return [
    { label: appI18n.t('chatOptions.recent'), value: ThreadListFilter.RECENT, isDefault: true },
    { label: appI18n.t('chatOptions.unread'), value: ThreadListFilter.UNREAD },
  ]
}

export function getSnippetScopeOptions(): ListOption<'pbx' | 'personal'>[] {
  return [
    { label: appI18n.t('snippetOptions.pbx'), value: 'pbx', isDefault: true },
    { label: appI18n.t('snippetOptions.personal'), value: 'personal' },
  ]
}
