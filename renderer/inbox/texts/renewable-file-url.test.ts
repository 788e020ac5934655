import { act, renderHook } from '@testing-library/react'
import { expect, it } from 'vitest'
import { useRenewableImageUrl } from './renewable-file-url'

const openImage = (renewed: string | undefined) =>
  renderHook(({ newest }) => useRenewableImageUrl(newest, async () => renewed), {
    initialProps: { newest: 'a.heic?1' },
  })

it('loads an image again after an outage, once its message is fetched again', async () => {
  const { result, rerender } = openImage(undefined)
  await act(() => result.current.onError())
  expect(result.current.hasFailed).toBe(true)
  rerender({ newest: 'a.heic?2' })
  expect(result.current).toMatchObject({ address: 'a.heic?2', hasFailed: false })
})

it('does not load an image again that failed at its renewed address', async () => {
  const { result, rerender } = openImage('a.heic?2')
  await act(() => result.current.onError())
  expect(result.current).toMatchObject({ address: 'a.heic?2', hasFailed: false })
  await act(() => result.current.onError())
  rerender({ newest: 'a.heic?3' })
  expect(result.current).toMatchObject({ address: 'a.heic?2', hasFailed: true })
})
