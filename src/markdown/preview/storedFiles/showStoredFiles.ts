import { createAttachmentCard } from './attachmentCard';
import { createAudioPlayer } from './audioPlayer';
import { showImage } from './showImage';
import { storedFileKind } from './storedFileKind';
import { createTranscription } from './transcription';

/** Puts cards and players in the place of embedded files at once, and fetches the images one after the other. */
export async function showStoredFiles(page: Element, showAudioTranscription: boolean): Promise<void> {
  const images: HTMLImageElement[] = [];
  for (const element of page.querySelectorAll<HTMLImageElement>('img[data-original-src]:not([src])')) {
    const address = element.dataset.originalSrc ?? '';
    const kind = storedFileKind(address);
    if (kind === 'image') images.push(element);
    else if (kind === 'attachment') element.replaceWith(createAttachmentCard(address, element.alt));
    else if (kind === 'audio') element.replaceWith(createRecording(address, showAudioTranscription));
  }
  for (const image of images) {
    // The next text may have taken its place meanwhile.
    if (image.isConnected) await showImage(image);
  }
}

function createRecording(source: string, showAudioTranscription: boolean): HTMLElement {
  const address = /^(?:app:\/\/|http)/i.test(source) ? source : `app://${source.replace(/^\/+/, '')}`;
  const player = createAudioPlayer(address);
  if (showAudioTranscription) player.append(...createTranscription(address));
  return player;
}
