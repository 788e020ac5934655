import { useState } from 'react'

/**
 * Returns the latest record that isn't empty. A dialog shows it during its closing animation, when the record that it
 * was opened for has already been reset.
 */
export function useLastNonEmpty<Value>(record: Value): Value {
  const [shown, setShown] = useState(record)
  if (record && record !== shown) setShown(record)
  return shown
}
