// Serializes the values that a page and the program exchange, with the same results as a structured clone. Both
// functions also run in pages, as source text, so they must not use anything outside themselves.

export function serialize(value: unknown): string {
  // Values that JSON doesn't support are written as an object with an empty key.
  const special = (kind: string, content: unknown) => ({ '': kind, content })
  // Walks the value recursively and returns something JSON can hold. Primitives come first, then
  // arrays and byte views, and the rest is chosen by its tag. Functions and symbols throw, as they
  // do in a structured clone.
  const write = (part: unknown): unknown => {
    if (part === null || typeof part === 'string' || typeof part === 'boolean') return part
    if (typeof part === 'number') return Number.isFinite(part) ? part : special('number', String(part))
    if (part === undefined) return special('undefined', null)
    if (typeof part === 'bigint') return special('bigint', String(part))
    if (typeof part !== 'object') throw new Error('An object could not be cloned.')
    if (Array.isArray(part)) return part.map(write)
    if (ArrayBuffer.isView(part)) {
      // A view may cover only part of its buffer. A view of 2 bytes at offset 4 sends just these 2
      // bytes.
      const bytes = new Uint8Array(part.buffer, part.byteOffset, part.byteLength)
      // Pages have no `Buffer`, so one from Node arrives there as a `Uint8Array`.
      return special('bytes', [part.constructor.name.replace('Buffer', 'Uint8Array'), [...bytes]])
    }
    // Instances of ordinary classes have the tag `Object`, too, and arrive as plain objects with
    // their own enumerable properties.
    switch (Object.prototype.toString.call(part).slice(8, -1)) {
      case 'Date':
        // An invalid date gives NaN, which JSON writes as null. `deserialize` turns null into NaN
        // again.
        return special('date', Number(part))
      case 'Map':
        // Each entry is an array of key and value, so `write` converts both.
        return special('map', [...(part as Map<unknown, unknown>)].map(write))
      case 'Set':
        return special('set', [...(part as Set<unknown>)].map(write))
      case 'ArrayBuffer':
        return special('bytes', ['ArrayBuffer', [...new Uint8Array(part as ArrayBuffer)]])
      case 'Error': {
        const { name, message, stack } = part as Error
        return special('error', [name, message, stack])
      }
      case 'Object': {
        const entries = Object.entries(part).map(([name, content]) => [name, write(content)])
        // An object that has an empty key itself would look like a marked value, so it is sent as
        // a list of entries.
        return '' in part ? special('object', entries) : Object.fromEntries(entries)
      }
      default:
        throw new Error('An object could not be cloned.')
    }
  }
  return JSON.stringify(write(value))
}

export function deserialize(text: string): unknown {
  const read = (part: ReturnType<typeof JSON.parse>): unknown => {
    if (part === null || typeof part !== 'object') return part
    if (Array.isArray(part)) return part.map(read)
    const { content } = part
    switch (part['']) {
      // No marker means a plain object.
      case undefined:
        return Object.fromEntries(Object.entries(part).map(([name, value]) => [name, read(value)]))
      case 'number':
        return Number(content)
      case 'undefined':
        return undefined
      case 'bigint':
        return BigInt(content)
      case 'date':
        return new Date(content ?? Number.NaN)
      case 'map':
        return new Map(content.map(read))
      case 'set':
        return new Set(content.map(read))
      case 'bytes': {
        // The copied bytes fill a new buffer from offset 0, so the constructor of the view needs
        // no offset or length.
        const { buffer } = Uint8Array.from(content[1])
        return content[0] === 'ArrayBuffer'
          ? buffer
          : Reflect.construct(Reflect.get(globalThis, content[0]), [buffer])
      }
      case 'error': {
        const [name, message, stack] = content
        // The result is a plain `Error` with the original name, not an instance of the original
        // subclass.
        return Object.assign(new Error(message), { name, stack })
      }
      default:
        return Object.fromEntries(content.map(([name, value]: [string, unknown]) => [name, read(value)]))
    }
  }
  return read(JSON.parse(text))
}
