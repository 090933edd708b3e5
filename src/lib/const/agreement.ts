/** Sent with logins and with all that opens aggregated delivery: the user agreed to its service agreement. */
export const AGREE_JUHE_PROTOCOL = 1
/** Tags under which the service keeps its agreements. */
export const ARGEE_TAG_PROTOCOL_JUHE = 'juhe'
export const ARGEE_TAG_PROTOCOL_PRIVACY = 'privacy'
/** Local record of the day on which the user last agreed to the privacy policy. */
export const KEY_PRIVACY_CONSENT = 'saasPrivacy'
