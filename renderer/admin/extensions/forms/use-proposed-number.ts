import { useQuery } from '@tanstack/react-query'
import { useState } from 'react'
import { ApiEnvironment, getApiEnvironment } from '@/core/platform/environment'
import { allExtensionsQuery } from '@/core/records/extensions'
import { proposeExtensionNumber } from './extension-numbers'
import type { ExtensionFormDefinition } from './form-definitions'

/** Returns a free number for a new extension, or an empty string until all extensions have loaded. */
export function useProposedExtensionNumber(
  pbxId: number,
  kind: ExtensionFormDefinition,
  isNew: boolean,
): string {
  const [proposed, setProposed] = useState('')
  const { data, isFetching } = useQuery({
    ...allExtensionsQuery(pbxId),
    enabled: isNew && !proposed,
    // A colleague may have taken the next number since the extensions were cached.
    refetchOnMount: 'always',
  })
  // The number is proposed once for each form, because the created extension soon appears in the list.
  if (isNew && !proposed && data && !isFetching) {
    setProposed(
      proposeExtensionNumber({
        sameTypeNumbers: data.filter(({ type }) => type === kind.type).map(({ number }) => number),
        allNumbers: data.map(({ number }) => number),
        firstNumber: kind.firstNumber,
        isInUk: isUkApiEnvironment(),
      }),
    )
  }
  return proposed
}

export function isUkApiEnvironment(): boolean {
  return getApiEnvironment() === ApiEnvironment.PRODUCTION_UK
}
