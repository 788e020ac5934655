/** Replaces the placeholders of a path such as `/pbxes/{pbx_id}/lines/{id}/` with encoded values. */
export function fillPathTemplate(
  template: string,
  getValue: (name: string) => string | number | undefined,
): string {
  return template.replace(/\{(\w+)\}/g, (_, name: string) => {
    const value = getValue(name)
    if (value == null) throw new Error(`Missing path param: ${name}`)
    return encodeURIComponent(value)
  })
}
