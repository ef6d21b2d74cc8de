import pieces from '@fontsource-variable/noto-sans-sc/index.css?inline';
import regular from './regular.woff2';

/** The face name with which the font stack of the pages begins. */
const FACE_NAME = 'OPPOSans';

/**
 * All common Chinese characters in one file, from the package `@fontsource/noto-sans-sc`. The pieces part them by how common
 * they are: a text would take nearly each from another file than the last, and at least twice as long to lay out. The other
 * signs stay with the pieces, because punctuation moves closer to its neighbours from the same file.
 */
const REGULAR = `@font-face {
  font-family: ${FACE_NAME};
  font-weight: 400;
  font-display: swap;
  src: url(${regular}) format('woff2');
  unicode-range: U+4E00-9FFF;
}`;

/** Declares the font that comes with the program. Its files load one by one, as their characters come up. */
export function installFonts(): void {
  const style = document.createElement('style');
  const named = pieces.replaceAll('Noto Sans SC Variable', FACE_NAME);
  // Only faces for the same weights complete each other, and of those the last is asked first.
  const ofWeights = (weights: string) => named.replaceAll('100 900', weights);
  style.textContent = [...['100 399', '401 900', '400'].map(ofWeights), REGULAR].join('\n');
  document.head.append(style);
  // Before the first text asks for it.
  void document.fonts.load(`1em ${FACE_NAME}`, '文');
}
