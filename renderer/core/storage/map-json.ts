// Converts maps to JSON and back, at any depth: `{ "dataType": "Map", "value": [[key, value], …] }`.

/** The format of stored entries that can contain maps and are encoded as JSON twice. */
export const doubleEncodedMapJsonFormat = {
  parse: (text: string) => JSON.parse(JSON.parse(text), mapReviver),
  stringify: (value: unknown) => JSON.stringify(JSON.stringify(value, mapReplacer)),
}

function mapReplacer(_key: string, value: unknown): unknown {
  return value instanceof Map ? { dataType: 'Map', value: [...value] } : value
}

function mapReviver(_key: string, value: unknown): unknown {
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
