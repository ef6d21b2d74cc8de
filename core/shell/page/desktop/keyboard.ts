import type { DesktopSignal } from './signal';

/**
 * With one of them active, the page hears no keys: a frame keeps them, unless it is a widget's, and what the browser opens for
 * the others does with them what a browser does.
 */
const DEAF =
  'iframe:not([data-passes-keys=true]), select, input:is([type=color], [type=date], [type^=datetime], [type=month], [type=time], [type=week])';

/**
 * Tells the desktop whether this page acts on the program's keys that are pressed in its window. The answered function is
 * called once it knows them.
 */
export function watchKeyboard(signal: DesktopSignal): () => void {
  let knowsKeys = false;
  let last: boolean | undefined;
  const tell = () => {
    const areHeard = knowsKeys && !document.activeElement?.matches(DEAF);
    if (areHeard !== last) signal({ type: 'keys', areHeard });
    last = areHeard;
  };

  for (const type of ['focus', 'blur', 'focusin', 'focusout']) addEventListener(type, tell);
  addEventListener('pagehide', () => {
    knowsKeys = false;
    tell();
  });
  return () => {
    knowsKeys = true;
    tell();
  };
}
