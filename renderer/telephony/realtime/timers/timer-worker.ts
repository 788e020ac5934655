// Browsers don't delay the timers of a worker. This one sends the id of each timer back when it is due.
addEventListener('message', ({ data }: MessageEvent<{ id: number; delayMs: number }>) => {
  setTimeout(() => postMessage(data.id), data.delayMs)
})
