import { expect, it } from 'vitest'
import pages from '../renderer/core/platform/deployment.json'
import { composeDeployment } from './deployment'

it('knows every host of the service that the pages call', () => {
  const { local: _ownMachine, ...hosts } = pages.hosts
  const called = Object.values(hosts).map(({ VANTRI_API }) => new URL(VANTRI_API).hostname)
  expect(composeDeployment().apiHosts).toEqual(expect.arrayContaining(called))
})

it('prefers the settings of the package, and then those of the run', () => {
  const own = { supportSite: 'https://own.example', pages: 'http://own.example' }
  expect(composeDeployment(own, '{"pages":"http://given.example"}')).toMatchObject({
    supportSite: 'https://own.example',
    pages: 'http://given.example',
    webAppOrigin: pages.hosts.production.WEB_APP,
  })
})
