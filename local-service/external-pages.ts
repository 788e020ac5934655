// Replaces external pages that the app links to. Each only shows with which parameters it was opened.
import type { ServerResponse } from 'node:http'

export const HELP_PATH = '/help'

export function isExternalPage({ pathname }: URL): boolean {
  return pathname.startsWith(HELP_PATH) || getPartnerName(pathname) !== undefined
}

export async function serveExternalPage(
  { pathname, searchParams }: URL,
  response: ServerResponse,
): Promise<void> {
  const partner = getPartnerName(pathname)
  const text = partner
    ? `${partner} asks whether agent ${searchParams.get('agent_id')} may read the data of the practice.`
    : `The help article ${pathname.slice(HELP_PATH.length + 1)}`
  response.writeHead(200, { 'Content-Type': 'text/plain; charset=utf-8' }).end(text)
}

function getPartnerName(path: string): string | undefined {
  return /^\/(\w+)\/authorize$/.exec(path)?.[1]
}
