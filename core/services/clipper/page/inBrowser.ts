// What the browser extension uses of this folder, and gets as one file.
export { extractArticle } from './extractArticle';
export { settleAddresses, settleChoices, toAbsolute } from './settlePage';
