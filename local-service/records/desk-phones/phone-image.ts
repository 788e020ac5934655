/** Returns an image of a phone with this number of keys, as a data URL. */
export function createDeskPhoneImage(keys: number): string {
  const rows = Array.from(
    { length: keys },
    (_, index) =>
      `<rect x="${130 + (index % 5) * 30}" y="${130 + Math.floor(index / 5) * 22}" width="22" height="12" rx="3"/>`,
  )
  const image = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 320 220"><rect x="10" y="10" width="300" height="200" rx="18" fill="#2f3640"/><rect x="30" y="24" width="66" height="172" rx="28" fill="#4b5563"/><rect x="126" y="30" width="160" height="84" rx="6" fill="#bfdbfe"/><g fill="#9ca3af">${rows.join('')}</g></svg>`
  return `data:image/svg+xml,${encodeURIComponent(image)}`
}
