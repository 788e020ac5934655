// Written into the bundle when it is built.
declare const __BUILD_ENVIRONMENT__: string
declare const __APP_VERSION__: string
