/** In pixels, of the longer side. Models look at no more of a photo. */
const SEEN_SIDE = 2048;
/** In pixels, of the shorter side: what is written on a long screenshot stays legible. */
const LEGIBLE_SIDE = 1080;
const QUALITY = 0.85;
/** In bytes. Smaller pictures stay as they are. */
const WORTH_IT = 512 * 1024;

/** A copy as large as a model can see it, or the picture itself where that is no larger or can't be read. */
export async function shrinkPhoto(picture: Blob): Promise<Blob> {
  // Of one that moves, a copy would keep the first frame.
  if (picture.size < WORTH_IT || picture.type === 'image/gif') return picture;
  try {
    const whole = await createImageBitmap(picture);
    const [shorter = 0, longer = 0] = [whole.width, whole.height].sort((a, b) => a - b);
    const scale = Math.min(1, Math.max(SEEN_SIDE / longer, LEGIBLE_SIDE / shorter));
    // Written again without becoming smaller, a photo would only lose.
    if (scale === 1 && picture.type === 'image/jpeg') return picture;
    const canvas = new OffscreenCanvas(Math.round(whole.width * scale), Math.round(whole.height * scale));
    const context = canvas.getContext('2d');
    if (!context) return picture;
    context.fillStyle = 'white';
    context.fillRect(0, 0, canvas.width, canvas.height);
    context.imageSmoothingQuality = 'high';
    context.drawImage(whole, 0, 0, canvas.width, canvas.height);
    whole.close();
    const copy = await canvas.convertToBlob({ type: 'image/jpeg', quality: QUALITY });
    return copy.size < picture.size ? copy : picture;
  } catch {
    return picture;
  }
}
