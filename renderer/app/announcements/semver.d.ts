// The library has no type definitions. These cover the functions that the app uses.
declare module 'semver/functions/compare.js' {
  export default function compare(version: string, other: string): -1 | 0 | 1
}

declare module 'semver/functions/valid.js' {
  export default function valid(version: string): string | null
}
