// Waits where no browser slows timers down, and sends the id back when its time has come.
addEventListener('message', ({ data }: MessageEvent<{ id: number; delayMs: number }>) => {
  setTimeout(() => postMessage(data.id), data.delayMs)
})
