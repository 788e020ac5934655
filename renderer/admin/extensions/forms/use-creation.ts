import { useRef } from 'react'
import { queryClient } from '@/core/cache/query-client'
import { isApiFailure } from '@/core/http/take-answer'
import { allExtensionsQuery } from '@/core/records/extensions'
import type { FormKind } from './form-kinds'

interface Named {
  name: string
  number: string
}

/** A request to which nobody has said no. */
interface Unanswered extends Named {
  /** The extensions that there were before. */
  formerIds: ReadonlySet<number>
}

/**
 * Creates the record of a form once, however often that is tried: a first try may have failed only afterwards, or its
 * answer may have been lost on the way.
 */
export function useCreation<Values extends Named>(
  pbxId: number,
  kind: FormKind,
  create: (values: Values) => Promise<{ id: number }>,
) {
  const createdId = useRef<number>(undefined)
  const unanswered = useRef<Unanswered>(undefined)

  return async (values: Values): Promise<{ id: number; isJustCreated: boolean }> => {
    createdId.current ??= unanswered.current && (await findCreated(pbxId, kind, unanswered.current))
    if (createdId.current !== undefined) return { id: createdId.current, isJustCreated: false }
    const known = queryClient.getQueryData(allExtensionsQuery(pbxId).queryKey)
    try {
      createdId.current = (await create(values)).id
    } catch (failure) {
      const isRefused = isApiFailure(failure) && failure.problem === 'CLIENT_ERROR'
      const formerIds = new Set(known?.map(({ id }) => id))
      const { name, number } = values
      unanswered.current =
        known && !isRefused ? { name: name.trim(), number: number.trim(), formerIds } : undefined
      throw failure
    }
    return { id: createdId.current, isJustCreated: true }
  }
}

async function findCreated(pbxId: number, kind: FormKind, { name, number, formerIds }: Unanswered) {
  const query = { ...allExtensionsQuery(pbxId), staleTime: 0, retry: false }
  const all = await queryClient.fetchQuery(query)
  return all.find(
    extension =>
      extension.type === kind.type &&
      extension.number === number &&
      extension.name === name &&
      !formerIds.has(extension.id),
  )?.id
}
