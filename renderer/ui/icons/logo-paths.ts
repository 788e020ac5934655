// Paths that are used both in an icon and in a logo.

/** The two shapes of the product's own symbol, for a view box of 27 × 18. */
export const VANTRI_LOGO_PATHS = {
  left: 'M1.2 3C.5 1.8 1.1 1 2.3 1H5.7C6.9 1 7.7 1.4 8.3 2.5L12.3 9.6C12.7 10.3 12.7 10.9 12.3 11.6L10 15.7C9.5 16.6 8.8 16.6 8.3 15.7Z',
  right:
    'M11.6 15.6 18.9 2.5C19.5 1.4 20.3 1 21.5 1H24.7C25.9 1 26.5 1.8 25.8 3L19.1 14.8C18.3 16.3 17.1 17 15.4 17H12.4C11.5 17 11.2 16.4 11.6 15.6Z',
}

/** The symbol of Morvane, for a view box of 24 × 21.3763. */
export const MORVANE_LOGO_PATH =
  'M0 21.3763V9A6 6 0 0 1 12 9 6 6 0 0 1 24 9V21.3763H18.5V9A.5.5 0 0 0 17.5 9V21.3763H6.5V9A.5.5 0 0 0 5.5 9V21.3763Z'

/** The symbol of Tiblen, for a view box of 18 × 26. */
export const TIBLEN_LOGO_PATH =
  'M1 1H17V6.5H11.75V18.5C11.75 19.9 12.6 20.5 14 20.5H16V25H12.5C8.6 25 6.25 22.7 6.25 19V6.5H1Z'
