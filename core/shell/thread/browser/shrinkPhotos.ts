/**
 * The browser would write upright photos of phones and pictures in WebP without compression, 28 MB instead of 6, and no
 * mail takes such a file. The width is what a printer shows in a column.
 */
export const SHRINK_PHOTOS = `(async () => {
  const canvas = document.createElement('canvas');
  const pen = canvas.getContext('2d');
  for (const photo of document.images) {
    if (!/^data:image[/](jpeg|webp)/.test(photo.src) || photo.naturalWidth === 0) continue;
    canvas.width = Math.min(photo.naturalWidth, 2000);
    canvas.height = (canvas.width * photo.naturalHeight) / photo.naturalWidth;
    pen.fillStyle = getComputedStyle(document.body).backgroundColor; // JPEG knows nothing transparent
    pen.fillRect(0, 0, canvas.width, canvas.height);
    pen.drawImage(photo, 0, 0, canvas.width, canvas.height);
    photo.src = canvas.toDataURL('image/jpeg', 0.9);
    await photo.decode();
  }
})()`;
