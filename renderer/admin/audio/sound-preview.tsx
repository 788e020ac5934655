import { type QueryKey, useQuery } from '@tanstack/react-query'
import { atom, useAtom } from 'jotai'
import { CirclePlay, X } from 'lucide-react'
import { useId } from 'react'
import { useTranslation } from 'react-i18next'
import { ButtonVariant, VantriButton } from '@/ui/button/vantri-button'
import { Spinner } from '@/ui/placeholder/spinner'
import { SmallAutoplayPlayer } from '@/ui/player/small-player'
import styles from './sound-preview.module.css'

interface SoundPreviewProps {
  /** Fetches the URL of the sound. Runs for each playback, because the URL expires. */
  query: {
    queryKey: QueryKey
    queryFn: (context: { signal: AbortSignal }) => Promise<string | null | undefined>
  }
  /** Added to the button's accessible name, so that the buttons of a list differ. */
  soundName?: string
  /** Replaces the default label, which suits a row of a list. */
  playLabel?: string
  closeLabel?: string
  /** Replaces the default message for a sound that can't be played. */
  errorMessage?: string
}

/** The id of the open player. Only one is open at a time, so that sounds don't overlap. */
const openPreviewAtom = atom<string>()

/** A button that opens and closes a player beside it. */
export function SoundPreviewButton({
  query,
  soundName,
  playLabel,
  closeLabel,
  errorMessage,
}: SoundPreviewProps) {
  const { t } = useTranslation()
  const id = useId()
  const [openPreview, setOpenPreview] = useAtom(openPreviewAtom)
  const isOpen = openPreview === id
  const label = isOpen
    ? (closeLabel ?? t('musicOnHold.trackPlay.close'))
    : (playLabel ?? t('musicOnHold.trackPlay.play'))
  return (
    <div className={styles.preview}>
      {/* One button for both actions, so that it keeps the focus. */}
      <VantriButton
        size="sm"
        variant={ButtonVariant.Default_100}
        leftIcon={isOpen ? X : CirclePlay}
        aria-label={soundName ? `${label}: ${soundName}` : label}
        onClick={() => setOpenPreview(isOpen ? undefined : id)}
      >
        {isOpen ? closeLabel : label}
      </VantriButton>
      {isOpen && (
        <OpenPreview query={query} errorMessage={errorMessage ?? t('musicOnHold.trackPlay.error')} />
      )}
    </div>
  )
}

function OpenPreview({ query, errorMessage }: Required<Pick<SoundPreviewProps, 'query' | 'errorMessage'>>) {
  const { t } = useTranslation()
  const {
    data: address,
    isPending,
    isFetching,
    refetch,
  } = useQuery({
    ...query,
    queryFn: async context => (await query.queryFn(context)) ?? null,
    staleTime: 0,
    gcTime: 0,
    retry: false,
    // A sound that failed to load must not start by itself later.
    refetchInterval: false,
    refetchOnReconnect: false,
    refetchOnWindowFocus: false,
  })
  if (address) {
    return (
      <SmallAutoplayPlayer
        audioUri={address}
        fallback={<Failure>{errorMessage}</Failure>}
        onLoadError={() => void refetch()}
      />
    )
  }
  if (isPending || isFetching) {
    return (
      <span role="status" className={styles.loading}>
        <Spinner size="sm" />
        {t('musicOnHold.trackPlay.loading')}
      </span>
    )
  }
  return <Failure>{errorMessage}</Failure>
}

function Failure({ children }: { children: string }) {
  return (
    <span role="alert" className={styles.failure}>
      {children}
    </span>
  )
}
