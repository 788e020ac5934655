// The gateway's e-mails about new releases of the desktop app, of which each user orders their own.

export interface ReleaseSubscription {
  partner_id: string
  channel: string
  /** Anything but `confirmed` brings no e-mails. */
  status: 'confirmed' | 'unsubscribed' | 'suppressed'
}

export interface DesktopNotificationRoutes {
  'GET /customers/v1/desktop-notifications': { answer: { subscriptions: ReleaseSubscription[] } }
  'PUT /customers/v1/desktop-notifications': {
    body: { partnerId: string; channel: string; endpoint: string; protocol: 'email' }
  }
  'DELETE /customers/v1/desktop-notifications': { body: { partnerId: string; channel: string } }
}
