/**
 * Gives the English texts about the app: name, version, debug info and licences. None of them has
 * a placeholder.
 */
export const about = {
  appName: 'Zezar',
  description: 'Notes and todos, on your own computer',
  version: 'Version',
  githubRepo: 'GitHub Repository',
  copyDebugInfo: 'Copy Debug Info',
  copyDebugInfoSuccess: 'Debug info copied',
  copyDebugInfoFailed: 'Failed to copy debug info',
  copyright: '© Zezar',
  openSourceLicenses: 'Open Source Licenses',
  openSourceDesc: 'This app is built with the following open source projects. Thank you!',
};
