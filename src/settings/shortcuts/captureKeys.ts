import { findBridge } from '../../api/bridge';

/** One recorder can begin before the one before it has let go. */
let captures = 0;

/**
 * Hears every key before anybody else, the system-wide ones too; `hear` keeps from the page what it wants.
 * Answers how to stop.
 */
export function captureKeys(hear: (event: KeyboardEvent) => void): () => void {
  const listening = new AbortController();
  const options = { capture: true, signal: listening.signal };
  let isWanted = true;
  let isKeyDown = false;

  // The key that ended the recording repeats while it is held, and would run what it was just given.
  const endOnceLetGo = () => {
    if (isWanted || isKeyDown || listening.signal.aborted) return;
    listening.abort();
    if (--captures === 0) tellCore(false);
  };
  const letGo = () => {
    isKeyDown = false;
    endOnceLetGo();
  };
  const press = (event: KeyboardEvent) => {
    isKeyDown = true;
    if (isWanted) hear(event);
    else if (event.repeat) swallow(event);
  };

  window.addEventListener('keydown', press, options);
  window.addEventListener('keyup', letGo, options);
  window.addEventListener('blur', letGo, { signal: listening.signal });
  if (++captures === 1) tellCore(true);
  return () => {
    isWanted = false;
    endOnceLetGo();
  };
}

export function swallow(event: KeyboardEvent): void {
  event.preventDefault();
  event.stopImmediatePropagation();
}

function tellCore(isRecording: boolean): void {
  findBridge()
    ?.shortcuts?.setRecording(isRecording)
    .catch((error) => console.warn('暂停或恢复全局快捷键失败:', error));
}
