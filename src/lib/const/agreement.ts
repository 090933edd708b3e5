/** Sent with logins and with requests that open aggregated delivery (聚合送): the user has accepted its agreement. */
export const AGREE_JUHE_PROTOCOL = 1
/** Tags under which the service stores its agreements. */
export const ARGEE_TAG_PROTOCOL_JUHE = 'juhe'
export const ARGEE_TAG_PROTOCOL_PRIVACY = 'privacy'
/** Key of the local record with the day on which the user last agreed to the privacy policy. */
export const KEY_PRIVACY_CONSENT = 'saasPrivacy'
