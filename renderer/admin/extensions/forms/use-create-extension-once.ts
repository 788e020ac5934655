import { useRef } from 'react'
import { queryClient } from '@/core/cache/query-client'
import { createRecordOnce } from '@/core/http/create-once'
import { allExtensionsQuery } from '@/core/records/extensions'
import type { ExtensionFormDefinition } from './form-definitions'

/** Returns a function that creates the extension of a form, unless an earlier attempt did so and failed afterwards. */
export function useCreateExtensionOnce<Values extends { number: string }>(
  pbxId: number,
  { type }: ExtensionFormDefinition,
  create: (values: Values) => Promise<{ id: number }>,
) {
  const createdId = useRef<number>(undefined)

  return async (values: Values): Promise<{ id: number; isJustCreated: boolean }> => {
    if (createdId.current !== undefined) return { id: createdId.current, isJustCreated: false }
    const number = values.number.trim()
    let isJustCreated = false
    const created = await createRecordOnce({
      key: ['extension', pbxId, type, number],
      create: async () => {
        const response = await create(values)
        isJustCreated = true
        return response
      },
      findEqual: async ({ isFresh }) => {
        const query = { ...allExtensionsQuery(pbxId), retry: false, ...(isFresh && { staleTime: 0 }) }
        const extensions = await queryClient.fetchQuery(query)
        return extensions.filter(extension => extension.type === type && extension.number === number)
      },
    })
    createdId.current = created.id
    return { id: created.id, isJustCreated }
  }
}
