// E-mails about new releases of the desktop app. Users subscribe to them individually, on the gateway.

export interface ReleaseEmailSubscription {
  partner_id: string
  channel: string
  /** The user gets e-mails only if this is `confirmed`. */
  status: 'confirmed' | 'unsubscribed' | 'suppressed'
}

export interface ReleaseEmailRoutes {
  'GET /customers/v1/desktop-notifications': { response: { subscriptions: ReleaseEmailSubscription[] } }
  'PUT /customers/v1/desktop-notifications': {
    body: { partnerId: string; channel: string; endpoint: string; protocol: 'email' }
  }
  'DELETE /customers/v1/desktop-notifications': { body: { partnerId: string; channel: string } }
}
