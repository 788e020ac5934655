/** Puts values, encoded, into the braces of `/pbxes/{pbx_id}/lines/{id}/`. */
export function fillPath(template: string, find: (name: string) => string | number | undefined): string {
  return template.replace(/\{(\w+)\}/g, (_, name: string) => {
    const value = find(name)
    if (value == null) throw new Error(`Missing path param: ${name}`)
    return encodeURIComponent(value)
  })
}
