import { WebSocketService } from './web-socket-service'

/**
 * Calls back whenever the connection stands again after a break. The service tells afterwards only what followed
 * an event that the page had seen: whoever shows a state asks for it anew.
 */
export function followReconnects(callback: () => void): () => void {
  let wasLost = false
  return WebSocketService.current.subscribeToConnection(isConnected => {
    if (isConnected && wasLost) callback()
    wasLost = !isConnected
  })
}
