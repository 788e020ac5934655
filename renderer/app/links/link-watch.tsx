/** Draws nothing: follows the links that reach the signed-in window from outside. */
export function LinkWatch() {
  return null
}
