import fontFaces from '@fontsource-variable/noto-sans-sc/index.css?inline';

/** The face names with which the font stacks of the pages and of the note editors begin. */
const FACE_NAMES = ['OPPOSans', 'OPPOSans R'];
const SHIPPED_NAME = 'Noto Sans SC Variable';

/** Declares the font that comes with the program. Its files load one by one, as their characters come up. */
export function installFonts(): void {
  const style = document.createElement('style');
  style.textContent = FACE_NAMES.map((name) => fontFaces.replaceAll(SHIPPED_NAME, name)).join('\n');
  document.head.append(style);
}
