/** Around a picture, above and below together. */
const MARGINS = 40;

/**
 * The end of a page would cut a picture that is taller than one, as those of a phone's screen are. One that is far longer, such as a
 * whole conversation, is cut: nobody could read it otherwise.
 */
export const fitTallPictures = (pageHeight: number) => `{
  const room = ${pageHeight - MARGINS};
  for (const picture of document.images) {
    if (picture.offsetHeight <= room || picture.naturalHeight > 3 * picture.naturalWidth) continue;
    Object.assign(picture.style, { width: 'auto', height: 'auto', maxHeight: room + 'px' });
  }
}`;
