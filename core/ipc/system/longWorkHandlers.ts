import path from 'node:path';
import type { LongWork } from '../../services/longWork/LongWork';
import { UnfinishedWork } from '../../services/longWork/UnfinishedWork';
import { type Cancellable, type DesktopWindow, getShell } from '../../shell';
import { onPageEnd } from '../onPageEnd';

/** How pages hand over what they do, and follow what others do. */
export function registerLongWorkHandlers(longWork: LongWork): void {
  const { channels, program, windows } = getShell();
  const unfinished = new UnfinishedWork(path.join(program.getPath('userData'), 'unfinished-work.txt'));
  const endings = new Map<string, ReturnType<LongWork['begin']>>();

  channels.handle('long-work:follow', ({ window }) => ({
    ...longWork.follow(window),
    unfinished: unfinished.takeFormer(),
  }));
  channels.handle('long-work:begin', ({ window }, id, kind) => {
    unfinished.add(id, kind);
    const end = longWork.begin(kind);
    const letClose = holdWindow(window);
    const stopListening = onPageEnd(window, () => endings.get(id)?.());
    endings.set(id, (outcome) => {
      endings.delete(id);
      stopListening();
      end(outcome);
      letClose();
    });
  });
  // All pages have died then.
  windows.on('interrupted', () => {
    for (const end of endings.values()) end();
  });
  channels.handle('long-work:end', (_sender, id, outcome) => {
    unfinished.delete(id);
    endings.get(id)?.(outcome);
  });
  channels.handle('long-work:tell', ({ window }, ending) => longWork.tell(ending, window));
  channels.handle('long-work:decide-quit', (_sender, quitsNow) => {
    if (quitsNow) unfinished.clear();
    longWork.decideQuit(quitsNow);
  });
}

/** A window that is closed during its page's work goes out of sight, and closes when the answered function is called. */
function holdWindow(window: DesktopWindow): () => void {
  let isClosing = false;
  const hold = (event: Cancellable) => {
    // Its page may still be saving, or the user wants to go on there.
    if (event.defaultPrevented) return;
    event.preventDefault();
    isClosing = true;
    window.hide();
  };
  window.on('close', hold);
  return () => {
    window.off('close', hold);
    // Unless it was asked for again meanwhile.
    if (isClosing && !window.isVisible()) window.close();
  };
}
