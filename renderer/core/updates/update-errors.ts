/** The first match counts, because the message of a signature error may also mention a timeout. */
const CLASSES = [
  ['disk_full', /enospc|not enough space|disk full/],
  [
    'signature_rejected',
    /is not signed at all|code object is not signed|invalid resource directory|signature/,
  ],
  ['apply_blocked', /ditto:|\.shipit|\\pending\\|ebusy|locked by another process/],
  ['checksum_mismatch', /sha512|checksum|integrity/],
  ['permission_denied', /eacces|eperm|access is denied|permission denied/],
  ['not_found', /\b404\b|not found/],
  ['server_error', /\b50\d\b|internal server error|bad gateway|service unavailable/],
  ['network', /econnreset|etimedout|enotfound|eai_again|net::err_|socket hang up|network|timed? ?out/],
] as const

export function classifyUpdateError(text: string) {
  const lowerCased = text.toLowerCase()
  return CLASSES.find(([, pattern]) => pattern.test(lowerCased))?.[0] ?? 'unknown'
}
