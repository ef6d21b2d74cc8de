import pieces from '@fontsource-variable/noto-sans-sc/index.css?inline';
import regular from './regular.woff2';

/** The face name with which the font stack of the pages begins. */
const FACE_NAME = 'OPPOSans';

/**
 * All common signs in one file, from the package `@fontsource/noto-sans-sc`. The pieces part the signs by how common they are:
 * a text would take nearly each of its signs from another file than the last. The browser takes ten times as long to lay that
 * out, and in one long paragraph a thousand times.
 */
const REGULAR = `@font-face {
  font-family: ${FACE_NAME};
  font-weight: 100 400;
  font-display: swap;
  src: url(${regular}) format('woff2');
}`;

/** Declares the font that comes with the program. Its files load one by one, as their characters come up. */
export function installFonts(): void {
  const style = document.createElement('style');
  const named = pieces.replaceAll('Noto Sans SC Variable', FACE_NAME);
  // Only faces for the same weights complete each other, and of those the last is asked first.
  const ofWeights = (weights: string) => named.replaceAll('100 900', weights);
  style.textContent = [ofWeights('401 900'), ofWeights('100 400'), REGULAR].join('\n');
  document.head.append(style);
  // Before the first text asks for it.
  void document.fonts.load(`1em ${FACE_NAME}`, '文');
}
