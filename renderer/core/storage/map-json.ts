// Maps in JSON: `{ "dataType": "Map", "value": [[key, value], …] }`, at any depth.

export function mapReplacer(_key: string, value: unknown): unknown {
  return value instanceof Map ? { dataType: 'Map', value: [...value] } : value
}

export function mapReviver(_key: string, value: unknown): unknown {
  return isStoredMap(value) ? new Map(value.value) : value
}

function isStoredMap(value: unknown): value is { value: [unknown, unknown][] } {
  return (
    typeof value === 'object' &&
    value !== null &&
    'dataType' in value &&
    value.dataType === 'Map' &&
    'value' in value &&
    Array.isArray(value.value)
  )
}
