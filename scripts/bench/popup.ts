// How soon the popup for calls can be used, and what its page loads for that.
import { measurePageColdStart } from './cold-start'
import type { BenchContext, Measurement } from './stage'

export async function measurePopup(bench: BenchContext): Promise<Measurement[]> {
  const { time, ratio, kilobytes } = await measurePageColdStart(bench, '/popup.html', '[aria-label=Dismiss]')
  return [
    {
      label: 'popup usable, cold start',
      value: `${time.toFixed(0)} ms, ${ratio.toFixed(2)} × the empty page`,
      limit: '1.5 ×',
      isWithin: ratio <= 1.5,
    },
    {
      label: 'script of the popup, gzip',
      value: `${kilobytes.toFixed(0)} kB`,
      limit: '160 kB',
      isWithin: kilobytes <= 160,
    },
  ]
}
