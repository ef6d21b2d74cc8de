import { createAttachmentCard } from './attachmentCard';
import { createAudioPlayer, loadLate } from './audioPlayer';
import { reserveRoom } from './imageRoom';
import { findResolvedImage, isMissing, showImage } from './showImage';
import { storedFileKind } from './storedFileKind';
import { createTranscription } from './transcription';

/** Puts cards, players and known images in the place of embedded files at once, and looks for the others one after the other. */
export async function showStoredFiles(page: Element, showAudioTranscription: boolean): Promise<void> {
  const images: HTMLImageElement[] = [];
  for (const element of page.querySelectorAll<HTMLImageElement>('img[data-original-src]:not([src])')) {
    const address = element.dataset.originalSrc ?? '';
    const kind = storedFileKind(address);
    if (kind === 'image') images.push(element);
    else if (kind === 'attachment') element.replaceWith(createAttachmentCard(address, element.alt));
    else if (kind === 'audio') element.replaceWith(createRecording(address, showAudioTranscription));
  }
  for (const image of page.querySelectorAll('img')) {
    reserveRoom(image, image.dataset.originalSrc ?? image.src);
  }
  const isKnown = ({ dataset }: HTMLImageElement) =>
    findResolvedImage(dataset.originalSrc ?? '') !== undefined;
  for (const image of images.filter(isKnown)) void showImage(image);
  for (const image of images.filter((image) => !isKnown(image))) {
    // The next text may have taken its place meanwhile.
    if (image.isConnected) await showImage(image);
  }
}

/** The sync can bring files later than their note. */
export function showLateFiles(page: Element): void {
  for (const audio of page.querySelectorAll('audio')) loadLate(audio);
  for (const image of page.querySelectorAll<HTMLImageElement>('img[data-original-src]')) {
    if (isMissing(image)) void showImage(image);
  }
}

function createRecording(source: string, showAudioTranscription: boolean): HTMLElement {
  const address = /^(?:app:\/\/|http)/i.test(source) ? source : `app://${source.replace(/^\/+/, '')}`;
  const player = createAudioPlayer(address);
  if (showAudioTranscription) player.append(...createTranscription(address));
  return player;
}
