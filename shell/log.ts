// The shell's log lines go to the main page, whose logger treats them like its own.

let sendToMainPage: ((line: string) => boolean) | undefined

/** Takes the lines from now on; answers whether there was a page to take one. */
export function forwardLog(send: (line: string) => boolean): void {
  sendToMainPage = send
}

export function log(message: string): void {
  const text = message.replace(/[\r\n]/g, '')
  if (sendToMainPage?.(`⚡️ ${text}`)) return
  console.warn(`⚡️ No window found with the given id [Vantri Vavov]. Here is the message: ${text}`)
}
