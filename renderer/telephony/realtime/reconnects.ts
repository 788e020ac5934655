import { WebSocketService } from './web-socket-service'

/**
 * Calls the callback each time the realtime connection is open again after an interruption. The service then repeats
 * missed events, but only if the page has received one before. Components that show a state must therefore refetch it.
 */
export function watchRealtimeReconnects(callback: () => void): () => void {
  let wasLost = false
  return WebSocketService.current.subscribeToConnection(isConnected => {
    if (isConnected && wasLost) callback()
    wasLost = !isConnected
  })
}
