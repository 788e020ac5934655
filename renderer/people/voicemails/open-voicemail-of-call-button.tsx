import { Voicemail } from 'lucide-react'
import type { ComponentProps } from 'react'
import { useNavigate } from 'react-router'
import { AppRoute } from '@/core/page/app-route'
import type { CallRecord } from '@/core/service/calls'
import { IconButtonVariant } from '@/ui/button/icon-button'
import { HoverPreviewButton } from '@/ui/menu/hover-preview-button'
import { VoicemailTranscription } from './voicemail-transcription'

interface OpenVoicemailOfCallButtonProps
  extends Pick<ComponentProps<typeof HoverPreviewButton>, 'size' | 'tooltipText' | 'iconProps'> {
  call: CallRecord
}

/** A link to the voicemail of a call. Hidden if there is none. */
export function OpenVoicemailOfCallButton({ call, ...button }: OpenVoicemailOfCallButtonProps) {
  const navigate = useNavigate()
  const { voicemail_id: id } = call
  if (!id) return null
  return (
    <HoverPreviewButton
      {...button}
      variant={IconButtonVariant.Default_100}
      actionIcon={Voicemail}
      recordName={call.from?.caller_id || call.from?.formatted}
      preview={<VoicemailTranscription pbxId={call.pbx.id} voicemailId={id} />}
      onClick={() => navigate(`${AppRoute.VOICEMAIL}/${id}`)}
    />
  )
}
