import { act, renderHook } from '@testing-library/react'
import { MemoryRouter, useLocation, useNavigate } from 'react-router'
import { expect, it } from 'vitest'
import { useSearchParamsState } from './search-params'

const add = (name: string) => (params: URLSearchParams) => new URLSearchParams([...params, [name, '1']])

it('keeps the changes of several components before the page has rendered', async () => {
  const { result } = renderHook(
    () => ({
      change: useSearchParamsState()[1],
      changeElsewhere: useSearchParamsState()[1],
      search: useLocation().search,
      navigate: useNavigate(),
    }),
    { wrapper: ({ children }) => <MemoryRouter initialEntries={['/calls?a=1']}>{children}</MemoryRouter> },
  )
  act(() => {
    result.current.change(add('b'))
    result.current.changeElsewhere(add('c'))
  })
  expect(result.current.search).toBe('?a=1&b=1&c=1')
  await act(async () => result.current.navigate('/calls?d=1'))
  act(() => result.current.change(add('e')))
  expect(result.current.search).toBe('?d=1&e=1')
})
