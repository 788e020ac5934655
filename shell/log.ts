// Sends the log lines of the shell to the main page, whose logger handles them like its own.

let sendToMainPage: ((line: string) => boolean) | undefined

/** Sets the function that sends log lines to the main page. It returns false if there is no page. */
export function setLogTarget(send: (line: string) => boolean): void {
  sendToMainPage = send
}

export function logToMainPage(message: string): void {
  const text = message.replace(/[\r\n]/g, '')
  if (sendToMainPage?.(`⚡️ ${text}`)) return
  console.warn(`⚡️ No window found with the given id [Vantri Vavov]. Here is the message: ${text}`)
}
