// Replaces the signature check of the system. The first line of a simulated installer names its publisher.
const { readFileSync } = require('node:fs')

module.exports = async (publishers, file) => {
  const { publisher } = JSON.parse(readFileSync(file, 'utf8').split('\n', 1)[0])
  return publishers.includes(publisher) ? null : `signed by ${publisher}`
}
