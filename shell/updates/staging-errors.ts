// A downloaded update that was damaged or taken away before its install, as the update library words it.

export function isCorruptStagingError(text: string): boolean {
  return (
    /is not signed at all|invalid resource directory|ditto:/i.test(text) ||
    (/\.shipit|\\pending\\/i.test(text) && /no such file|enoent|ebusy|unknown:/i.test(text))
  )
}

/** The folder of downloads that such an error names, if it does. */
export function findStagingFolder(text: string): string | undefined {
  const [folder] = /\/[^\r\n"]*?\.ShipIt(?=\/|\b)/.exec(text) ?? []
  return folder ?? /[a-z]:\\[^\r\n"]*?-updater\\pending(?=\\|\b)/i.exec(text)?.[0]
}
