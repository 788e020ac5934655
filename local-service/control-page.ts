// The control page. Developers run commands on it, and see the users, their emails and the latest requests.
import type { IncomingMessage, ServerResponse } from 'node:http'
import { text } from 'node:stream/consumers'
import type { ReceivedRequest } from './api'
import type { createControlPageCommands } from './control-page-commands'
import { ONE_CLICK_SIGN_IN_PATH } from './one-click-sign-in'
import type passwordResets from './records/password-resets'
import type { SeedExtension } from './seed'
import type { UserAccounts } from './user-accounts'

interface ControlPageContext {
  commands: ReturnType<typeof createControlPageCommands>
  accounts: UserAccounts
  extensions: readonly SeedExtension[]
  mails: ReturnType<typeof passwordResets>['mails']
  requests: readonly ReceivedRequest[]
  /** The origins from which a browser may send commands. */
  origins: string[]
  webUrl: string
}

const SHOWN_REQUESTS = 40

const STYLE = `
  :root { color-scheme: light dark; font: 15px/1.5 system-ui, sans-serif; }
  body { max-width: 62rem; margin: 2rem auto; padding: 0 1rem; }
  h2 { margin-top: 2rem; font-size: 1.1rem; }
  form { display: flex; flex-wrap: wrap; gap: .4rem; align-items: center; padding: .35rem 0; }
  form button { margin-left: auto; }
  input { width: 4.5rem; }
  select { max-width: 20rem; }
  table { width: 100%; border-collapse: collapse; }
  th, td { padding: .25rem .75rem .25rem 0; text-align: start; overflow-wrap: anywhere; }
  form, tr { border-bottom: 1px solid color-mix(in srgb, currentColor 15%, transparent); }
`

export function createControlPage(context: ControlPageContext) {
  const { commands, accounts, extensions, mails, requests, origins, webUrl } = context
  const headers = {
    'Content-Type': 'text/html; charset=utf-8',
    'Cache-Control': 'no-store',
    'Content-Security-Policy': `default-src 'none'; style-src 'unsafe-inline'; form-action 'self' ${webUrl}; frame-ancestors 'none'`,
  }
  let lastCommand = ''

  return async (request: IncomingMessage, response: ServerResponse): Promise<void> => {
    if (request.method !== 'POST') {
      response.writeHead(200, headers).end(renderPage())
      return
    }
    const form = new URLSearchParams(await text(request))
    const command = form.get('command') ?? ''
    // Other websites in the same browser must not be able to send commands.
    if (!origins.includes(request.headers.origin ?? '') || !commands.run(command, form)) {
      response.writeHead(403, headers).end('Only the commands of this page are accepted.')
      return
    }
    lastCommand = fillFields(command, name => form.get(name) ?? '')
    response.writeHead(303, { Location: '/' }).end()
  }

  function renderPage(): string {
    return `<!doctype html>
      <html lang="en">
      <meta name="viewport" content="width=device-width">
      <title>Local service</title>
      <style>${STYLE}</style>
      <h1>Local service</h1>
      ${renderForm('{person} signs in', webUrl + ONE_CLICK_SIGN_IN_PATH, 'Open the app')}
      <h2>Commands</h2>
      <p role="status">${escapeHtml(lastCommand && `Done: ${lastCommand}.`)}</p>
      ${commands.texts.map(command => renderForm(command, '/', 'Run')).join('')}
      <h2>Users</h2>
      ${renderTable(
        ['Name', 'Username', 'Password', 'Extension', 'PBXs'],
        accounts.all.map(person => [
          `${person.first_name} ${person.last_name}`,
          person.username,
          person.password,
          listExtensions(person.id),
          String(person.pbx_ids.length),
        ]),
      )}
      <h2>Emails</h2>
      ${renderTable(
        ['To', 'Link to reset the password'],
        mails.toReversed().map(({ to, path }) => [to, webUrl + path]),
      )}
      <h2>Latest requests</h2>
      ${renderTable(
        ['Method', 'Path', 'Status'],
        requests
          .slice(-SHOWN_REQUESTS)
          .reverse()
          .map(({ method, path, search, status }) => [method, path + search, String(status ?? 'none')]),
      )}
      <h2>Available requests</h2>
      ${renderTable(
        ['Method', 'Path'],
        commands.routes.map(route => route.split(' ')),
      )}`
  }

  function listExtensions(userId: number): string {
    const own = extensions.filter(extension => extension.user_id === userId)
    return [...new Set(own.map(({ number }) => number))].join(', ')
  }

  function renderForm(command: string, action: string, button: string): string {
    return `<form method="post" action="${action}">
      <input type="hidden" name="command" value="${escapeHtml(command)}">
      ${fillFields(command, renderField)}
      <button>${button}</button>
    </form>`
  }

  function renderField(name: string): string {
    const field = Object.entries(commands.fields).find(([key]) => key === name)?.[1]
    return Array.isArray(field)
      ? `<select name="${name}" aria-label="${name}">${field.map(option => `<option>${escapeHtml(option)}`).join('')}</select>`
      : `<input type="number" name="${name}" aria-label="${name}" value="${field}">`
  }
}

function fillFields(command: string, getValue: (name: string) => string): string {
  return command.replace(/\{(\w+)\}/g, (_match, name: string) => getValue(name))
}

function renderTable(titles: string[], rows: string[][]): string {
  const renderRow = (cells: string[], tag: string) =>
    `<tr>${cells.map(cell => `<${tag}>${escapeHtml(cell)}</${tag}>`).join('')}</tr>`
  return `<table>${renderRow(titles, 'th')}${rows.map(row => renderRow(row, 'td')).join('')}</table>`
}

function escapeHtml(text: string): string {
  return text.replace(/[&<>"]/g, character => `&#${character.charCodeAt(0)};`)
}
