// Received faxes that were handed on as links: whoever has the link and the password may fetch one, some times.
import type { FileStorage } from './file-storage'
import { defineRoutes, Refusal } from './route-table'
import type { Seed, SeedSecureFax } from './seed'

export function createSecureFaxRoutes({ data, files }: { data: Seed; files: FileStorage }) {
  const faxes = new Map(data.secureFaxes.map(fax => [fax.token, { ...fax }]))

  const find = (token: string): SeedSecureFax => {
    const fax = faxes.get(token)
    if (!fax) throw refuse(404, 'not_found')
    return fax
  }

  return defineRoutes({
    'GET /v1/secure-faxes/{id}/': {
      withoutToken: ({ parameter }) => ({ status: find(parameter('id')).status }),
    },
    'POST /v1/secure-faxes/{id}/download/': {
      withoutToken: ({ parameter, text }) => {
        const fax = find(parameter('id'))
        if (fax.status !== 'valid') throw refuse(403, fax.status)
        checkPassword(fax, text('password'))
        fax.downloads_remaining--
        if (fax.downloads_remaining === 0) fax.status = 'max_downloads_reached'
        const { from_number, to_number, received_at, downloads_remaining, file } = fax
        return {
          from_number,
          to_number,
          received_at,
          downloads_remaining,
          thumbnail_url: files.getAddress(file),
          download_url: files.getAddress(file),
        }
      },
    },
  })
}

function checkPassword(fax: SeedSecureFax, password: string): void {
  if (!password) throw refuse(400, 'password_required')
  if (password === fax.password) return
  fax.attempts_remaining--
  if (fax.attempts_remaining === 0) fax.status = 'too_many_attempts'
  if (fax.status !== 'valid') throw refuse(403, fax.status)
  throw refuse(403, 'invalid_password', { attempts_remaining: fax.attempts_remaining })
}

const MESSAGES: Record<string, string> = {
  invalid_password: 'Ask whoever sent you the link for the password.',
}

function refuse(status: number, code: string, fields = {}): Refusal {
  return new Refusal(status, { code, message: MESSAGES[code] ?? code, ...fields })
}
