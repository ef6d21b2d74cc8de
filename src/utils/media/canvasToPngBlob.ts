/**
 * Turns the callback of toBlob into a promise; a null picture and a synchronous throw reject with
 * one message.
 */
export function canvasToPngBlob(canvas: HTMLCanvasElement): Promise<Blob> {
  return new Promise((resolve, reject) => {
    const fail = (cause?: unknown) => reject(new Error('图片转换失败', { cause }));
    try {
      canvas.toBlob((picture) => (picture ? resolve(picture) : fail()), 'image/png');
    } catch (error) {
      fail(error); // The canvas holds a picture from elsewhere.
    }
  });
}
