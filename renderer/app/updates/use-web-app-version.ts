import { useQuery } from '@tanstack/react-query'
import { isOtherVersion, webAppVersionQuery } from './web-app-version'

export function useWebAppVersion() {
  const { data } = useQuery(webAppVersionQuery)
  return {
    latestVersion: data?.version ?? null,
    isClientOutOfDate: data !== undefined && isOtherVersion(data),
  }
}
