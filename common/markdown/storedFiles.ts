const AUDIO = /\.(?:m4a|mp3|ogg|wav|aac|opus|flac|webm)$/i;
const IMAGE = /\.(?:png|jpe?g|gif|webp|bmp|svg|avif|ico)$/i;

/** Whether a target without scheme leads into the user-data folder. */
export function isStoredFilePath(target: string): boolean {
  return /^\/*(?:images|audio|attachments)\//i.test(target);
}

/** An attachment that a note only names. A picture or a recording among them is one. */
export function isDocument(address: string): boolean {
  return /^<?(?:app:\/\/)?attachments\//.test(address) && mediaKind(address.replace(/>$/, '')) === undefined;
}

/** What a file is that stands in a note in the form of an image. Nothing for one that can only be opened. */
export function mediaKind(address: string): 'audio' | 'image' | undefined {
  const path = address.replace(/\?.*$/s, '');
  if (AUDIO.test(path) || /^(?:app:\/\/)?audio\//i.test(path)) return 'audio';
  return IMAGE.test(path) ? 'image' : undefined;
}
