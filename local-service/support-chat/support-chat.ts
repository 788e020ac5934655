import { readFileSync } from 'node:fs'
import type { ServerResponse } from 'node:http'
import { resolve } from 'node:path'

export const SUPPORT_CHAT_SCRIPT_PATH = '/support-chat.js'

const script = readFileSync(resolve(import.meta.dirname, 'stand-in.js'))

export async function serveSupportChatScript(response: ServerResponse): Promise<void> {
  response.writeHead(200, { 'Content-Type': 'text/javascript' }).end(script)
}
