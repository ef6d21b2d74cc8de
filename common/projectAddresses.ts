/**
 * Where the project can be found. It has no public home yet, and until then these addresses lead nowhere, under a name
 * that nobody can own: people install programs from some of them.
 */
const REPOSITORY = 'https://code.zezar.example/zezar';

export const PROJECT = {
  page: REPOSITORY,
  issues: `${REPOSITORY}/issues`,
  releases: `${REPOSITORY}/releases`,
  /** Redirects to the page of the latest release. */
  latestRelease: `${REPOSITORY}/releases/latest`,
  /** Tells the latest release as JSON. */
  releaseFeed: 'https://api.code.zezar.example/repos/zezar/releases/latest',
  phoneApp: 'https://download.zezar.example/downloads/latest/app-release.apk',
  /** The provider that sync suggests while the user has entered no server. */
  defaultWebDav: 'https://dav.jianguoyun.com/dav',
  nutstoreDomain: 'jianguoyun.com',
  /** Ends the UIDs of the todos that are written to a CalDAV calendar. */
  calendarUidSuffix: 'zezar.example',
  /** Where the assistant searches while the user has entered no endpoint. */
  webSearch: 'https://search.zezar.example/search_api/web_search',
} as const;
