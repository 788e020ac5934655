; What every edition's installer does beside laying out files: it tells the app how far an update has come, brings it
; the links for calls, and sees to the runtime that its native modules need. The packager inserts the macros named
; custom..., and they leave the registry in its 32-bit view, where every installed version has its entry in the list of
; programs, which the packager must find again.
!include LogicLib.nsh
!include FileFunc.nsh
!include x64.nsh
!include "${__FILEDIR__}/links.nsh"
!include "${__FILEDIR__}/runtime.nsh"

!define MUI_FINISHPAGE_NOAUTOCLOSE

!macro customHeader
  ShowInstDetails show
!macroend

!macro customInit
  !insertmacro WriteInstallStatus "started"
  SetRegView 32
!macroend

!macro customInstall
  !insertmacro WriteInstallStatus "installed"
  SetRegView 64
  !insertmacro registerLinks
  !insertmacro checkRuntime
  SetRegView 32
  !ifmacrodef markShortcuts
    !insertmacro markShortcuts
  !endif
!macroend

!macro customUnInit
  SetRegView 32
!macroend

; Not when the uninstaller starts: somebody may still change their mind.
!macro customUnInstall
  !insertmacro findOption "--updated"
  ${if} ${Errors}
    SetRegView 64
    !insertmacro unregisterLinks
    SetRegView 32
  ${endif}
!macroend

; The next start of the app reads it, and deletes it.
!macro WriteInstallStatus STATUS
  !insertmacro findOption "--updated"
  ${ifNot} ${Errors}
    FileOpen $R0 "$EXEDIR\install-status.txt" w
    FileWrite $R0 "${STATUS}"
    FileClose $R0
  ${endif}
  ClearErrors
!macroend

; Sets the error flag unless the command line has it.
!macro findOption OPTION
  ${GetParameters} $R0
  ClearErrors
  ${GetOptions} $R0 "${OPTION}" $R1
!macroend
