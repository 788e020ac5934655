import { useQuery } from '@tanstack/react-query'
import { useState } from 'react'
import { ApiEnvironment, getApiEnvironment } from '@/core/platform/environment'
import { allExtensionsQuery } from '@/core/records/extensions'
import { proposeNumber } from './extension-numbers'
import type { FormKind } from './form-kinds'

/** A free number for a new extension, once all others are known. */
export function useProposedNumber(pbxId: number, kind: FormKind, isNew: boolean): string {
  const [proposed, setProposed] = useState('')
  const { data, isFetching } = useQuery({
    ...allExtensionsQuery(pbxId),
    enabled: isNew && !proposed,
    // Somebody may have taken the next one in the last minute.
    refetchOnMount: 'always',
  })
  // Once for each form: the extension itself is soon among the others.
  if (isNew && !proposed && data && !isFetching) {
    setProposed(
      proposeNumber({
        ofType: data.filter(({ type }) => type === kind.type).map(({ number }) => number),
        all: data.map(({ number }) => number),
        start: kind.firstNumber,
        isInUk: isUkService(),
      }),
    )
  }
  return proposed
}

export function isUkService(): boolean {
  return getApiEnvironment() === ApiEnvironment.PRODUCTION_UK
}
