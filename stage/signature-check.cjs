// Stands in for the system's check of signatures: tells by an installer's own words who has signed it.
const { readFileSync } = require('node:fs')

module.exports = async (publishers, file) => {
  const { publisher } = JSON.parse(readFileSync(file, 'utf8').split('\n', 1)[0])
  return publishers.includes(publisher) ? null : `signed by ${publisher}`
}
