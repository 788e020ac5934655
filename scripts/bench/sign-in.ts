// How soon a name can be typed on the sign-in page, and what the page loads for that.
import { measurePageColdStart } from './cold-start'
import type { BenchContext, Measurement } from './stage'

export async function measureSignInPage(bench: BenchContext): Promise<Measurement[]> {
  const { time, ratio, kilobytes } = await measurePageColdStart(bench, '/login', '#username-input')
  return [
    {
      label: 'sign-in page usable, cold start',
      value: `${time.toFixed(0)} ms, ${ratio.toFixed(2)} × the empty page`,
      limit: '1500 ms, 1.8 ×',
      isWithin: time <= 1500 && ratio <= 1.8,
    },
    {
      label: 'script before sign-in, gzip',
      value: `${kilobytes.toFixed(0)} kB`,
      limit: '200 kB',
      isWithin: kilobytes <= 200,
    },
  ]
}
