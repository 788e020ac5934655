import { render, screen } from '@testing-library/react'
import { expect, it, vi } from 'vitest'
import * as crashReports from '@/core/logging/crash-reports'
import { CrashBoundary } from './crash-boundary'

const failure = new Error('broken')

function Broken(): never {
  throw failure
}

it('reports an error of the whole page, and offers to reload it', () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const report = vi.spyOn(crashReports, 'captureException')
  render(
    <CrashBoundary>
      <Broken />
    </CrashBoundary>,
  )
  expect(report).toHaveBeenCalledWith(failure, expect.objectContaining({ level: 'fatal' }))
  expect(screen.getByRole('alert').textContent).toBe('An unexpected error occurred.Try again')
})
