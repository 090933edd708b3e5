/**
 * For the `sandbox` of frames with web pages: they may do what they need for themselves, open apps among it, but never
 * lead the client itself elsewhere, such as to a false login.
 */
export const webPageRights = [
  'allow-scripts',
  'allow-forms',
  'allow-same-origin',
  'allow-popups',
  'allow-popups-to-escape-sandbox',
  'allow-modals',
  'allow-downloads',
  'allow-top-navigation-to-custom-protocols',
].join(' ')
