import { expect, it } from 'vitest'
import { createContentSecurityPolicy } from './content-security-policy'
import { deployment } from './deployment'

const readRules = (policy: string) =>
  Object.fromEntries(policy.split('; ').map(rule => [rule.split(' ')[0], rule.split(' ').slice(1)]))

it('allows each host of the deployment only for the resources that it provides', () => {
  const chat = { ...deployment.supportChat, bootstrapScript: 'https://chat.example/a/b.js?c=1' }
  const rules = readRules(
    createContentSecurityPolicy({
      ...deployment,
      fileStorage: ['https://*.files.example'],
      crashReports: {
        ...deployment.crashReports,
        web: { production: 'https://key@crashes.example/1', other: '' },
      },
      supportChat: chat,
    }),
  )
  expect(rules['connect-src']).toEqual(
    expect.arrayContaining([
      'https://api.uk.vantri.example',
      'wss://realtime.vantri.example:4000',
      'wss://*:7443',
      'https://*.files.example',
      'https://crashes.example',
    ]),
  )
  for (const rule of ['img-src', 'media-src']) expect(rules[rule]).toContain('https://*.files.example')
  expect(rules['script-src']).toEqual([
    "'self'",
    "'wasm-unsafe-eval'",
    'https://chat.example',
    'https://chat.vantri.example',
  ])
})

it('allows only scripts of the app if there is no support chat', () => {
  const supportChat = { ...deployment.supportChat, bootstrapScript: '' }
  const rules = readRules(createContentSecurityPolicy({ ...deployment, supportChat }))
  expect(rules['script-src']).toEqual(["'self'", "'wasm-unsafe-eval'"])
})
