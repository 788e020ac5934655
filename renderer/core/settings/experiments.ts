// Experimental features that the user has enabled in this browser. The desktop shell reads the same stored entry.
import { StorageKey } from '@/core/storage/storage-keys'
import { storedAtom } from '@/core/storage/stored-atom'
import { asBoolean, asObject, asString, type Shape } from '@/core/storage/stored-shapes'

export interface Experiments {
  integrationsEnabled: boolean
  globalPhoneCapture: {
    enabled: boolean
    /** The stored hotkey: modifiers and a key, joined with "+". */
    keyCombo?: string
  }
}

const NO_EXPERIMENTS: Experiments = { integrationsEnabled: false, globalPhoneCapture: { enabled: false } }

const asCapture = asObject<Partial<Experiments['globalPhoneCapture']>>(
  {},
  { enabled: asBoolean, keyCombo: asString },
)
const asExperiments = asObject<Partial<Experiments>>({}, { integrationsEnabled: asBoolean })

const completeExperiments: Shape<Experiments> = stored => {
  const known = asExperiments(stored)
  return (
    known && {
      ...NO_EXPERIMENTS,
      ...known,
      globalPhoneCapture: { ...NO_EXPERIMENTS.globalPhoneCapture, ...asCapture(known.globalPhoneCapture) },
    }
  )
}

export const experimentsAtom = storedAtom(StorageKey.Experiments, NO_EXPERIMENTS, completeExperiments)
