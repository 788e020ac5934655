import { useState } from 'react'

/**
 * Returns the latest record that isn't empty. A dialog shows it during its closing animation, when the record that it
 * was opened for is already gone.
 */
export function useLastNonEmpty<Shown>(record: Shown): Shown {
  const [shown, setShown] = useState(record)
  if (record && record !== shown) setShown(record)
  return shown
}
