// Stands in for the signature check of the system. The text of an installer names its signer.
const { readFileSync } = require('node:fs')

module.exports = async (publishers, file) => {
  const { publisher } = JSON.parse(readFileSync(file, 'utf8').split('\n', 1)[0])
  return publishers.includes(publisher) ? null : `signed by ${publisher}`
}
