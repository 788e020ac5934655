// Experimental features that the user has enabled in this browser. The desktop shell reads the same stored entry.
import { StorageKey } from '@/core/storage/storage-keys'
import { createStoredAtom } from '@/core/storage/stored-atom'
import {
  createStoredObjectParser,
  parseStoredBoolean,
  parseStoredString,
  type StoredValueParser,
} from '@/core/storage/stored-value-parsers'

export interface Experiments {
  integrationsEnabled: boolean
  globalPhoneCapture: {
    enabled: boolean
    /** The stored hotkey: modifiers and a key, joined with "+". */
    keyCombo?: string
  }
}

const NO_EXPERIMENTS: Experiments = { integrationsEnabled: false, globalPhoneCapture: { enabled: false } }

const parseHotkey = createStoredObjectParser<Partial<Experiments['globalPhoneCapture']>>(
  {},
  { enabled: parseStoredBoolean, keyCombo: parseStoredString },
)
const parseExperiments = createStoredObjectParser<Partial<Experiments>>(
  {},
  { integrationsEnabled: parseStoredBoolean },
)

const parseCompleteExperiments: StoredValueParser<Experiments> = stored => {
  const storedExperiments = parseExperiments(stored)
  return (
    storedExperiments && {
      ...NO_EXPERIMENTS,
      ...storedExperiments,
      globalPhoneCapture: {
        ...NO_EXPERIMENTS.globalPhoneCapture,
        ...parseHotkey(storedExperiments.globalPhoneCapture),
      },
    }
  )
}

export const experimentsAtom = createStoredAtom(
  StorageKey.Experiments,
  NO_EXPERIMENTS,
  parseCompleteExperiments,
)
