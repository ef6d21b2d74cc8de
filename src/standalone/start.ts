import { finishBeforeSaving } from '../store/saving/saveBarrier';
import { pause } from '../utils/time/pause';
import { firstWords } from './firstWords';

/** By then a window that can be seen has drawn a picture. */
const PICTURE_MS = 50;
/** By then this window has the keyboard, and the other one has handed over what was typed there. */
const WORDS_MS = 500;

/** Running the rest takes a while, in which nothing is drawn. Who types for a new note sees the letters before. */
async function start(): Promise<void> {
  await drawPicture();
  if (firstWords?.former.areComing()) {
    await Promise.race([firstWords.former.words, pause(WORDS_MS)]);
    await drawPicture();
  }
  await import('../standalone');
}

function drawPicture(): Promise<void> {
  const drawn = new Promise<void>((resolve) => requestAnimationFrame(() => setTimeout(resolve)));
  return Promise.race([drawn, pause(PICTURE_MS)]);
}

// Only the rest can save what was typed by then, and the window may be closed at once.
void finishBeforeSaving(start());
