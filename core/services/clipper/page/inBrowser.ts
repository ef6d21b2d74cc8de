// What the browser extension uses, and gets as one file.
export { isBlock } from '../../../../common/html/dom';
export { LEAST_WITH_WORDS, standAlone, toPicture } from '../../../../common/html/drawings';
export { MISSING_PICTURE } from '../../../../common/html/media';
export { toAbsolute } from '../../../../common/html/pictures';
export { settleHtml } from '../../../../common/html/settleHtml';
export { extractArticle } from './extractArticle';
