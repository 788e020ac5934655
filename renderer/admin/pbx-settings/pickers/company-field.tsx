import { useInfiniteQuery } from '@tanstack/react-query'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { createInfiniteListQuery } from '@/core/cache/paged-list'
import { unwrapResponse } from '@/core/http/unwrap-response'
import type { NamedEntry } from '@/core/service/staff-pbx-settings'
import { getApiFamilies } from '@/core/session/use-api'
import { FormField } from '@/ui/fields/form-field'
import { InfiniteScrollDropdown } from './infinite-scroll-dropdown'
import { useDropdownSearchText } from './use-dropdown-search-text'

const PAGE_SIZE = 100

function companiesQuery(search: string) {
  return createInfiniteListQuery<NamedEntry>({
    queryKey: ['companies', search],
    fetchPage: async (offset, signal) => {
      const query = { limit: PAGE_SIZE, offset, search: search || undefined }
      return unwrapResponse(await getApiFamilies().staffPbxSettings.getCompanies(query, { signal }))
    },
  })
}

/** Searches the companies, and returns the selected one once it is known. */
export function useCompanySearch(companyId: number | null) {
  const { search, changeSearch, clearSearch } = useDropdownSearchText()
  const companies = useInfiniteQuery(companiesQuery(search))
  const [lastCompany, setLastCompany] = useState<NamedEntry>()
  const loadedCompany = companies.data?.find(({ id }) => id === companyId)
  // Kept, because the results of the next search may not contain the company.
  if (loadedCompany && loadedCompany !== lastCompany) setLastCompany(loadedCompany)
  const selectCompany = (id: number) => setLastCompany(companies.data?.find(entry => entry.id === id))
  return {
    companies,
    changeSearch,
    clearSearch,
    selectCompany,
    company: loadedCompany ?? (lastCompany?.id === companyId ? lastCompany : undefined),
  }
}

interface CompanyFieldProps {
  companySearch: ReturnType<typeof useCompanySearch>
  value: number | null
  /** Shown until the company is known. */
  fallbackName: string
  error: string | undefined
  onChange: (companyId: number) => void
}

export function CompanyField({ companySearch, value, fallbackName, error, onChange }: CompanyFieldProps) {
  const { t } = useTranslation()
  const { companies, company, changeSearch, clearSearch, selectCompany } = companySearch
  return (
    <FormField label={t('pbxSettings.fields.company.label')} error={error} required>
      <InfiniteScrollDropdown
        options={companies.data?.map(({ id, name }) => ({ value: id, label: name }))}
        selected={value === null ? undefined : { value, label: company?.name ?? fallbackName }}
        hasFailed={companies.isError}
        onSelect={id => {
          selectCompany(id)
          onChange(id)
        }}
        onEndReached={() => companies.hasNextPage && !companies.isFetching && companies.fetchNextPage()}
        onOpenChange={isOpen => {
          if (!isOpen) clearSearch()
        }}
        search={{ placeholder: t('pbxSettings.companySelect.searchPlaceholder'), onChange: changeSearch }}
        placeholder={t('pbxSettings.placeholders.selectFromList')}
        texts={{
          loading: t('pbxSettings.companySelect.empty.loading'),
          empty: t('pbxSettings.companySelect.empty.noResults'),
        }}
      />
    </FormField>
  )
}
