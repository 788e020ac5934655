// Recognizes the errors of the update library that mean that a downloaded update was damaged or deleted before its
// installation.

export function isCorruptStagingError(text: string): boolean {
  return (
    /is not signed at all|invalid resource directory|ditto:/i.test(text) ||
    (/\.shipit|\\pending\\/i.test(text) && /no such file|enoent|ebusy|unknown:/i.test(text))
  )
}

/** Returns the download folder that the error message contains, if any. */
export function findStagingFolderInError(text: string): string | undefined {
  const [folder] = /\/[^\r\n"]*?\.ShipIt(?=\/|\b)/.exec(text) ?? []
  return folder ?? /[a-z]:\\[^\r\n"]*?-updater\\pending(?=\\|\b)/i.exec(text)?.[0]
}
