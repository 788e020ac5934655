; What the installer of the standard edition adds to the packager's.
!define REGISTRY_KEY "DovozeZoraz"
!define APP_SCHEME "vantri"

!macro nameEdition VARIABLE
  StrCpy ${VARIABLE} "Vantri Vavov"
!macroend

; Pins of the taskbar carry the app's own id. The packager gives new shortcuts its default one, and a click on such a
; pin would open a second entry beside it.
!macro markShortcuts
  !if "${APP_ID}" == "com.electron.vantri"
    !searchparse /file "${PROJECT_DIR}/shell/deployment.json" '"appUserModelId": "' APP_USER_MODEL_ID '"'
    !insertmacro markShortcut "$newStartMenuLink"
    !insertmacro markShortcut "$newDesktopLink"
  !endif
!macroend

!macro markShortcut LINK
  ${if} ${FileExists} "${LINK}"
    WinShell::SetLnkAUMI "${LINK}" "${APP_USER_MODEL_ID}"
  ${endif}
!macroend

!include "${__FILEDIR__}/installer-hooks.nsh"
