; What the installer of a partner's edition adds to the packager's. Each build fills in the words in capitals.
!define REGISTRY_KEY "PARTNER_REGISTRY_KEY_PLACEHOLDER"
!define APP_SCHEME "PARTNER_PROTOCOL_PLACEHOLDER"

!macro nameEdition VARIABLE
  StrCpy ${VARIABLE} "PARTNER_NAME_PLACEHOLDER"
!macroend

!include "${__FILEDIR__}/installer-hooks.nsh"
