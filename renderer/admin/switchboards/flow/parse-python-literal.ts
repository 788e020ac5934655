// Some documents were stored as Python prints them: single quotes, True, False and None.
const ESCAPES: Record<string, string> = {
  n: '\n',
  t: '\t',
  r: '\r',
  b: '\b',
  f: '\f',
  a: '\x07',
  v: '\v',
  '0': '\0',
}
const WORDS: Record<string, string> = { True: 'true', False: 'false', None: 'null' }

// Matches a string in single or double quotes, or one of the words outside of strings.
const TOKEN = /'((?:[^'\\]|\\[\s\S])*)'|"((?:[^"\\]|\\[\s\S])*)"|\b(?:True|False|None)\b/g
const ESCAPE = /\\(?:x([\da-f]{2})|u([\da-f]{4})|U([\da-f]{8})|([\s\S]))/gi

export function parsePythonLiteral(text: string): unknown {
  return JSON.parse(
    text.replace(TOKEN, (token, single?: string, double?: string) => {
      const quoted = single ?? double
      return quoted === undefined ? (WORDS[token] ?? token) : JSON.stringify(unescapeText(quoted))
    }),
  )
}

function unescapeText(text: string): string {
  return text.replace(ESCAPE, (_token, two?: string, four?: string, eight?: string, character = '') => {
    const code = two ?? four ?? eight
    return code ? String.fromCodePoint(Number.parseInt(code, 16)) : (ESCAPES[character] ?? character)
  })
}
