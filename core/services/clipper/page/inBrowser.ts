// What the browser extension uses of this folder, and gets as one file.
export { LEAST_WITH_WORDS, standAlone, toPicture } from '../../../../common/html/drawings';
export { settleHtml } from '../../../../common/html/settleHtml';
export { showAnswers } from './answers';
export { extractArticle } from './extractArticle';
export { settleAddresses, settleChoices, toAbsolute } from './settlePage';
export { MISSING_PICTURE, showMedia } from './showMedia';
