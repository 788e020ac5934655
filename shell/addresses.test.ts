/*
 * Checks which addresses stay in the app, go to the system or are refused, and which texts count
 * as URLs that the system may open.
 */
import { expect, it } from 'vitest'
import { classifyNavigation, classifyNewWindow, getSafeExternalUrl } from './addresses'

const APP = 'vururarevod://bundle'

it.each([
  [APP, 'page', 'main'],
  [`${APP}/calls/1`, 'page', 'main'],
  [`blob:${APP}/5d1`, 'page', 'window'],
  ['vururarevod://bundle.evil.example/', 'rejected', 'rejected'],
  ['https://help.example/', 'system', 'system'],
  ['mailto:ann@example.org', 'system', 'system'],
  ['tel:+15551234567', 'system', 'system'],
  ['about:blank', 'rejected', 'blank'],
  ['file:///etc/passwd', 'rejected', 'rejected'],
  ['blob:https://help.example/5d1', 'rejected', 'rejected'],
])('navigation to %s: %s, in a new window: %s', (address, navigation, newWindow) => {
  expect([classifyNavigation(address, APP), classifyNewWindow(address, APP)]).toEqual([navigation, newWindow])
})

// The URL parser trims the space and drops the line break, so ` java\nscript:` is found as
// `javascript:`, and `CIFS:` becomes lower case. `C:\x.exe` parses with the protocol `c:`, two
// characters long, and is refused as a drive.
it.each([
  ['https://a.example/?q=1', 'https://a.example/?q=1'],
  ['practice://patient/7', 'practice://patient/7'],
  ['patient 7', undefined],
  ['file:///C:/x.exe', undefined],
  [' java\nscript:alert(1)', undefined],
  ['data:text/html,x', undefined],
  ['smb://server/share', undefined],
  ['CIFS://server/share', undefined],
  ['davs://server/share', undefined],
  ['search-ms:query=a&crumb=location:%5C%5Cserver', undefined],
  ['ms-msdt:/id PCWDiagnostic', undefined],
  ['jar:file:///C:/x.jar!/', undefined],
  ['view-source:file:///etc/passwd', undefined],
  ['\\\\server\\share', undefined],
  ['C:\\x.exe', undefined],
])('opens %j with the system as %j', (text, address) => {
  expect(getSafeExternalUrl(text)).toBe(address)
})
