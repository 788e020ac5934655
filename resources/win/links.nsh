; Makes the app one of the programs for links to phone numbers and to the app itself, and offers it in the system's
; settings as the usual one. Expects the 64-bit view of the registry.
!define CLASSES "Software\Classes"
!define CLIENT "Software\Clients\${REGISTRY_KEY}"

!macro registerLinks
  !insertmacro nameEdition $R0
  !insertmacro writeClass "${REGISTRY_KEY}.Tel" "$R0 Tel Handler"
  !insertmacro writeClass "${REGISTRY_KEY}.Vantri" "$R0 Vantri Handler"
  !insertmacro writeClass "tel" "URL:Tel Protocol"
  WriteRegStr HKLM "${CLASSES}\tel" "URL Protocol" ""
  !insertmacro writeClass "${APP_SCHEME}" "URL:Vantri Protocol"
  WriteRegStr HKLM "${CLASSES}\${APP_SCHEME}" "URL Protocol" ""

  DeleteRegKey /ifempty HKLM "${CLIENT}"
  WriteRegStr HKLM "${CLIENT}" "" "$R0"
  WriteRegStr HKLM "${CLIENT}\Capabilities" "ApplicationName" "$R0"
  WriteRegStr HKLM "${CLIENT}\Capabilities\URLAssociations" "tel" "${REGISTRY_KEY}.Tel"
  WriteRegStr HKLM "${CLIENT}\Capabilities\URLAssociations" "${APP_SCHEME}" "${REGISTRY_KEY}.Vantri"
  WriteRegStr HKLM "Software\RegisteredApplications" "${REGISTRY_KEY}" "${CLIENT}\Capabilities"
!macroend

!macro writeClass NAME DESCRIPTION
  DeleteRegKey HKLM "${CLASSES}\${NAME}"
  WriteRegStr HKLM "${CLASSES}\${NAME}" "" "${DESCRIPTION}"
  WriteRegStr HKLM "${CLASSES}\${NAME}\DefaultIcon" "" "$INSTDIR\${APP_EXECUTABLE_FILENAME},0"
  WriteRegStr HKLM "${CLASSES}\${NAME}\shell" "" ""
  WriteRegStr HKLM "${CLASSES}\${NAME}\shell\open" "" ""
  WriteRegStr HKLM "${CLASSES}\${NAME}\shell\open\command" "" '"$INSTDIR\${APP_EXECUTABLE_FILENAME}" "%1"'
!macroend

!macro unregisterLinks
  !insertmacro deleteOwnClass "tel"
  !insertmacro deleteOwnClass "${APP_SCHEME}"
  DeleteRegKey HKLM "${CLASSES}\${REGISTRY_KEY}.Tel"
  DeleteRegKey HKLM "${CLASSES}\${REGISTRY_KEY}.Vantri"
  DeleteRegKey HKLM "${CLIENT}"
  DeleteRegValue HKLM "Software\RegisteredApplications" "${REGISTRY_KEY}"
!macroend

; Another program, or another edition, may have taken the links since.
!macro deleteOwnClass NAME
  StrCpy $R0 '"$INSTDIR\${APP_EXECUTABLE_FILENAME}"'
  StrLen $R1 $R0
  ReadRegStr $R2 HKLM "${CLASSES}\${NAME}\shell\open\command" ""
  StrCpy $R2 $R2 $R1
  ${if} $R2 == $R0
    DeleteRegKey HKLM "${CLASSES}\${NAME}"
  ${endif}
!macroend
