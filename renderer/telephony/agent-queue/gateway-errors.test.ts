import { expect, it, vi } from 'vitest'
import type { FailedApiResponse } from '@/core/http/api-response'
import * as crashReports from '@/core/logging/crash-reports'
import { GatewayErrorReporter } from './gateway-errors'

const report = vi.spyOn(crashReports, 'captureException').mockImplementation(() => {})
const createError = (status: number): FailedApiResponse => ({
  ok: false,
  status,
  data: null,
  problem: 'CLIENT_ERROR',
})

it('reports an error once for each PBX, and an unknown agent only if all agents should be known', () => {
  const listReporter = new GatewayErrorReporter('custom-statuses')
  for (const pbxId of [7, 7, 8]) listReporter.handleError(createError(404), pbxId)
  expect(report.mock.calls.map(([, details]) => details?.tags?.pbx_id)).toEqual(['7', '8'])
  report.mockClear()
  const agentReporter = new GatewayErrorReporter('user-agent-status', { mayBeUnknown: true })
  agentReporter.handleError(createError(404), 7)
  expect(report).not.toHaveBeenCalled()
  agentReporter.handleError(createError(403), 7)
  expect(report).toHaveBeenCalledOnce()
})

it('reports an error that follows a canceled request', () => {
  report.mockClear()
  const listReporter = new GatewayErrorReporter('agent-statuses')
  listReporter.handleError({ ok: false, status: 0, data: null, problem: 'CANCEL_ERROR' }, 7)
  expect(report).not.toHaveBeenCalled()
  listReporter.handleError(createError(500), 7)
  expect(report).toHaveBeenCalledOnce()
})
