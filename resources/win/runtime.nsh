; Native modules of the app need Microsoft's C++ runtime. What can't be had is told, and the installation goes on.
; Expects the 64-bit view of the registry.
!define RUNTIME_DOWNLOADS "https://aka.ms/vs/17/release"
!define RUNTIME_NAME "Microsoft Visual C++ Redistributable"

!macro checkRuntime
  ; The app can load the one for its own processor alone, whatever else is installed.
  StrCpy $R0 "x86"
  ${if} ${RunningX64}
    StrCpy $R0 "x64"
  ${endif}
  ReadRegDWORD $R1 HKLM "SOFTWARE\Microsoft\VisualStudio\14.0\VC\Runtimes\$R0" "Installed"
  ${if} $R1 == 1
    DetailPrint "${RUNTIME_NAME} already installed."
  ${else}
    DetailPrint "${RUNTIME_NAME} not found. Attempting to download and install."
    InitPluginsDir
    StrCpy $R1 "$PLUGINSDIR\vc_redist_installer.exe"
    !insertmacro fetchFile "${RUNTIME_DOWNLOADS}/vc_redist.$R0.exe" "$R1"
    Pop $R2
    ${if} $R2 == "OK"
      !insertmacro checkMaker "$R1"
      Pop $R2
    ${endif}
    ${if} $R2 == "OK"
      !insertmacro installRuntime "$R1"
    ${else}
      !insertmacro warn "Failed to download VC++ Redistributable: $R2. Please check your internet connection or install it manually."
    ${endif}
    Delete "$R1"
  ${endif}
!macroend

!macro installRuntime FILE
  StrCpy $R2 "not started"
  ExecWait '"${FILE}" /install /quiet /norestart' $R2
  ${if} $R2 == 0
    DetailPrint "VC++ Redistributable installed successfully."
  ${elseif} $R2 == 3010
    DetailPrint "VC++ Redistributable installed successfully. A reboot may be required to complete the installation."
    SetRebootFlag true
  ${else}
    !insertmacro warn "VC++ Redistributable installation failed or was cancelled (Exit Code: $R2). Your application might not run correctly."
  ${endif}
!macroend

; An update installs silently, with nobody there to close a message.
!macro warn TEXT
  DetailPrint "${TEXT}"
  MessageBox MB_OK|MB_ICONEXCLAMATION "${TEXT}" /SD IDOK
!macroend

; Leaves "OK" on the stack, or why there is no file.
!ifmacrondef fetchFile
  !macro fetchFile ADDRESS FILE
    inetc::get /SILENT /CONNECTTIMEOUT 30 /RECEIVETIMEOUT 30 "${ADDRESS}" "${FILE}" /END
  !macroend
!endif

; The file is about to run with the installer's rights. Leaves "OK" on the stack only if its maker has signed it: the
; system's shell ends with a number of our own then, which no failure gives.
!define IS_GENUINE 64
!macro checkMaker FILE
  System::Call 'kernel32::SetEnvironmentVariable(t "RUNTIME_INSTALLER", t "${FILE}")'
  ; Whoever started the installer from a newer shell has left it that one's modules.
  System::Call 'kernel32::SetEnvironmentVariable(t "PSModulePath", p 0)'
  nsExec::Exec /TIMEOUT=30000 `"$SYSDIR\WindowsPowerShell\v1.0\powershell.exe" -NoProfile -NonInteractive -Command "\
    $$signature = Get-AuthenticodeSignature -LiteralPath $$env:RUNTIME_INSTALLER; \
    if ($$signature.Status -eq 'Valid' -and $$signature.SignerCertificate.Subject -match '(^|, )O=Microsoft Corporation(,|$$)') \
    { exit ${IS_GENUINE} }"`
  Pop $R2
  ${if} $R2 == ${IS_GENUINE}
    Push "OK"
  ${else}
    Push "the file is not signed by Microsoft"
  ${endif}
!macroend
