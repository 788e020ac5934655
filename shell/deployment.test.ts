import { expect, it } from 'vitest'
import pages from '../renderer/core/platform/deployment.json'
import { composeDeployment } from './deployment'

it('lists every API host and gateway of the pages', () => {
  const { local: _ownMachine, ...hosts } = pages.hosts
  const apiHosts = Object.values(hosts).map(({ VANTRI_API }) => new URL(VANTRI_API).hostname)
  const gateways = Object.values(hosts).map(({ GATEWAY, WEB_APP }) => ({
    host: new URL(GATEWAY).hostname,
    webAppOrigin: WEB_APP,
  }))
  const deployment = composeDeployment()
  expect(deployment.apiHosts).toEqual(expect.arrayContaining(apiHosts))
  expect(deployment.gateways).toEqual(expect.arrayContaining(gateways))
})

it('overrides the defaults with the settings of the package, and both with those of the environment', () => {
  const packageSettings = {
    supportSite: 'https://own.example',
    pages: 'http://own.example',
    apiHosts: ['api.own.example'],
    updates: { bucket: 'own-releases' },
  }
  const { updates, ...settings } = composeDeployment(packageSettings, '{"pages":"http://given.example"}')
  expect(settings).toMatchObject({
    supportSite: 'https://own.example',
    pages: 'http://given.example',
    apiHosts: ['api.own.example'],
    webAppOrigin: pages.hosts.production.WEB_APP,
  })
  expect(updates).toEqual({ ...composeDeployment().updates, bucket: 'own-releases' })
})
