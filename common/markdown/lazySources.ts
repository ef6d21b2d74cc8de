/** Where pages have the address of a picture that they load only when somebody scrolls to it. */
export const LAZY_SOURCES = [
  'data-src',
  'data-original',
  'data-actualsrc',
  'data-lazy-src',
  'data-original-src',
  'data-lazyload',
  'zoomfile',
  'file',
];
