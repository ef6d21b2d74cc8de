export { declaredCharset, decodeHtml } from './html/charset';
export { type HtmlOptions, htmlToMarkdown } from './html/htmlToMarkdown';
export type { ImageResolver } from './html/images';
export { mhtToMarkdown } from './html/mhtToMarkdown';
