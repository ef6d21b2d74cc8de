/** For the title, the tags and a line above a picture, or it would leave them alone on a page. */
const TEXT_HEIGHT = 170;

/**
 * The end of a page would cut a picture that is taller than one, as those of a phone's screen are. One that is far longer, such as a
 * whole conversation, is cut: nobody could read it otherwise.
 */
export const fitTallPictures = (pageHeight: number) => `{
  const room = ${pageHeight - TEXT_HEIGHT};
  for (const picture of document.images) {
    if (picture.offsetHeight <= room || picture.naturalHeight > 3 * picture.naturalWidth) continue;
    Object.assign(picture.style, { width: 'auto', height: 'auto', maxHeight: room + 'px' });
  }
}`;
