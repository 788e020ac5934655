/*
 * Provides the pages for creating a sound clip and for editing one, which share `SoundClipForm`.
 * Both render nothing until the session has a PBX. For an existing clip, the id from the URL is
 * checked first, then the clip is loaded, and its PBX is compared before the form appears.
 */
import { useQuery } from '@tanstack/react-query'
import { useTranslation } from 'react-i18next'
import { Link, useParams } from 'react-router'
import { AppRoute } from '@/core/page/app-route'
import { useUserSession } from '@/core/session/use-user-session'
import { EmptyState } from '@/ui/placeholder/empty-state'
import { LoadingState } from '@/ui/placeholder/loading-state'
import { QueryContent } from '@/ui/placeholder/query-content'
import { SoundClipForm } from './form/sound-clip-form'
import { soundClipQuery } from './sound-clip-queries'

export function NewSoundClipPage() {
  const pbxId = useUserSession(session => session.pbxId)
  return pbxId !== undefined && <SoundClipForm pbxId={pbxId} />
}

export function SoundClipPage() {
  const pbxId = useUserSession(session => session.pbxId)
  // A missing or non-numeric parameter becomes `NaN`, which fails the integer check below like 1.5
  // does, so no request is sent for it.
  const clipId = Number(useParams().soundClipId)
  if (pbxId === undefined) return null
  return Number.isInteger(clipId) ? (
    <ExistingClip key={clipId} pbxId={pbxId} clipId={clipId} />
  ) : (
    <ClipNotFound />
  )
}

/**
 * Mounted with the clip's id as its key, so entries in the form never carry over to another clip.
 */
function ExistingClip({ pbxId, clipId }: { pbxId: number; clipId: number }) {
  const { t } = useTranslation()
  const clip = useQuery(soundClipQuery(pbxId, clipId))
  return (
    <QueryContent
      query={clip}
      loading={<LoadingState title={t('soundClips.edit.loading')} />}
      notFound={<ClipNotFound />}
    >
      {/* The URL may contain the id of a clip of another PBX that the user can access. */}
      {loadedClip =>
        loadedClip.pbx_id === pbxId ? <SoundClipForm pbxId={pbxId} clip={loadedClip} /> : <ClipNotFound />
      }
    </QueryContent>
  )
}

function ClipNotFound() {
  const { t } = useTranslation()
  return (
    <EmptyState
      title={t('soundClips.edit.notFound')}
      action={<Link to={AppRoute.SOUND_CLIPS}>{t('soundClips.edit.backToList')}</Link>}
    />
  )
}
