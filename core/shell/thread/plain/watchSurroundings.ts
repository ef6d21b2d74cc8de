/*
 * Puts a script into a page that reports focus, colour scheme, pointer and displays, and hands
 * each report to `heard`. The script calls a function bound into the page with JSON text, the
 * session delivers that call as an event, and the text is parsed here. Focus and colour scheme are
 * in every report; pointer and displays come only when they are what is being told, so a listener
 * has to remember the last ones.
 */
import type { Point } from '../../../../common/types/system/window';
import type { Display } from '../../types/windows';
import type { ProtocolSession } from '../browser/ProtocolSession';

/** What a page knows about the desktop around its window. */
interface Surroundings {
  readonly hasFocus: boolean;
  /** The user prefers dark colours. */
  readonly isDark: boolean;
  readonly pointer?: Point;
  readonly displays?: readonly Display[];
}

const BINDING = 'zezarSurroundings';

/**
 * Only the top frame reports. Primary screens are sorted to the front, so with the primary one
 * listed second it still gets the id "0". An id is just a place in that list and may pass to
 * another screen when the screens change.
 */
const script = `
if (window === window.top) {
  const dark = matchMedia('(prefers-color-scheme: dark)');
  const tell = (more) =>
    ${BINDING}(JSON.stringify({ hasFocus: document.hasFocus(), isDark: dark.matches, ...more }));
  const tellPointer = ({ screenX: x, screenY: y }) => tell({ pointer: { x, y } });
  for (const type of ['focus', 'blur', 'resize']) addEventListener(type, () => tell());
  addEventListener('pointerdown', tellPointer, { passive: true });
  document.addEventListener('mouseleave', tellPointer);
  document.addEventListener('visibilitychange', () => tell());
  dark.addEventListener('change', () => tell());
  tell();

  getScreenDetails().then((details) => {
    const tellDisplays = () => {
      const screens = [...details.screens].sort((one, other) => other.isPrimary - one.isPrimary);
      const displays = screens.map((screen, index) => ({
        id: String(index),
        bounds: { x: screen.left, y: screen.top, width: screen.width, height: screen.height },
        workArea: { x: screen.availLeft, y: screen.availTop, width: screen.availWidth, height: screen.availHeight },
        scaleFactor: screen.devicePixelRatio,
      }));
      tell({ displays });
    };
    details.addEventListener('screenschange', tellDisplays);
    tellDisplays();
  }, () => {}); // not allowed to tell
}`;

/** Hears from a page whenever something may have changed around it. */
export async function watchSurroundings(
  session: ProtocolSession,
  heard: (surroundings: Surroundings) => void,
): Promise<void> {
  // Listening starts before the script is added, because the script reports as soon as it runs.
  session.on<{ name: string; payload: string }>('Runtime.bindingCalled', ({ name, payload }) => {
    if (name === BINDING) heard(JSON.parse(payload));
  });
  await session.send('Runtime.enable');
  // The binding must exist before the script, whose first `tell` calls it by name.
  await session.send('Runtime.addBinding', { name: BINDING });
  await session.send('Page.enable');
  // Runs in the document that is already there and again in each new one, so reports go on after a
  // reload.
  await session.send('Page.addScriptToEvaluateOnNewDocument', { source: script, runImmediately: true });
}
