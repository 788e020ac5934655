import { toNumericFlag } from '@/core/service/extension-records'
import type { Extension } from '@/core/service/extensions'

export interface BasicExtensionFormValues {
  name: string
  number: string
  omit_from_directory: boolean
}

/** Returns the values of a stored extension or, with `defaults`, of a new one. New ones are not in the directory. */
export function toBasicExtensionFormValues(
  extension: Extension | undefined,
  defaults: { name: string; number: string },
): BasicExtensionFormValues {
  const { name, number } = extension ?? defaults
  return {
    name: name ?? '',
    number: number ?? '',
    omit_from_directory: extension ? Boolean(extension.omit_from_directory) : true,
  }
}

export function toBasicExtensionBody({ name, number, omit_from_directory }: BasicExtensionFormValues) {
  return { name: name.trim(), number: number.trim(), omit_from_directory: toNumericFlag(omit_from_directory) }
}
