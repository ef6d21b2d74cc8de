/**
 * Decides by extension which picked files are handed over as text and which media type they get;
 * look extensions up in lower case and without a dot, as they are listed here.
 */
export const TEXT_EXTENSIONS: ReadonlySet<string> = new Set(
  'txt md markdown csv tsv json xml html htm yaml yml ics log srt vtt js css svg'.split(' '),
);

export const MEDIA_TYPES: ReadonlyMap<string, string> = new Map([
  ['txt', 'text/plain'],
  ['md', 'text/markdown'],
  ['csv', 'text/csv'],
  ['tsv', 'text/tab-separated-values'],
  ['json', 'application/json'],
  ['xml', 'application/xml'],
  ['html', 'text/html'],
  ['svg', 'image/svg+xml'],
  ['png', 'image/png'],
  ['jpg', 'image/jpeg'],
  ['jpeg', 'image/jpeg'],
  ['gif', 'image/gif'],
  ['webp', 'image/webp'],
  ['pdf', 'application/pdf'],
  ['ics', 'text/calendar'],
  ['mp3', 'audio/mpeg'],
  ['wav', 'audio/wav'],
]);
