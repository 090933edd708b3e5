/**
 * The `sandbox` rights of frames with web pages. The pages may do what they need, even open other apps, but
 * they can't replace the client itself, for example with a false login page.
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
