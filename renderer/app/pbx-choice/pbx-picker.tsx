import { useTranslation } from 'react-i18next'
import { useUserPbxList } from '@/core/records/user-pbxes'
import { ErrorState } from '@/ui/placeholder/error-state'
import { LoadingState } from '@/ui/placeholder/loading-state'
import type { PbxPickerProps } from './picker/picker-props'
import { PlainPbxList } from './picker/plain-pbx-list'
import { SearchablePbxList } from './picker/searchable-pbx-list'

const MAX_PBXES_WITHOUT_SEARCH = 15

/** Lets the user select one of their PBXs, from a plain list or with a search if there are many. */
export function PbxPicker(props: PbxPickerProps) {
  const { t } = useTranslation()
  const { data: firstPage, isFetching, refetch } = useUserPbxList()
  if (firstPage) {
    return firstPage.count > MAX_PBXES_WITHOUT_SEARCH ? (
      <SearchablePbxList {...props} firstPage={firstPage} />
    ) : (
      <PlainPbxList {...props} key={props.currentPbxId} page={firstPage} />
    )
  }
  if (isFetching) return <LoadingState title="" ariaLabel={t('pbxPrompt.loadingPbxs', "Loading pbx's...")} />
  return (
    <ErrorState
      title={t('common.genericError', 'Something went wrong. Please try again.')}
      onRetry={() => refetch()}
    />
  )
}
