import type { SystemLibraries } from '../libraries';
import type { MessageWindow } from './MessageWindow';

const WM_ENDSESSION = 0x16;
/** Before all programs that have not asked for it, so that the browser is still there to be saved from. */
const FIRST = 0x3ff;
const STEP_MS = 20;
/** The system itself waits less. Only a user who keeps the session gets this far. */
const LIMIT_MS = 30_000;

interface SessionHooks {
  /** The program must quit now. */
  ends(): void;
  takeCommands(): void;
}

/** The user signs out or shuts the computer down. */
export class SessionEnd {
  private mayGoOn = false;

  constructor({ koffi }: SystemLibraries, window: MessageWindow, hooks: SessionHooks) {
    const kernel = koffi.load('kernel32.dll');
    kernel.func('int __stdcall SetProcessShutdownParameters(uint32, uint32)')(FIRST, 0);
    const cell = new Int32Array(new SharedArrayBuffer(4));
    window.on(WM_ENDSESSION, (isEnding) => {
      if (!isEnding) return;
      hooks.ends();
      // Once this is answered, the system ends the process.
      for (let waited = 0; !this.mayGoOn && waited < LIMIT_MS; waited += STEP_MS) {
        Atomics.wait(cell, 0, 0, STEP_MS);
        hooks.takeCommands();
      }
    });
  }

  /** All is saved. */
  release(): void {
    this.mayGoOn = true;
  }
}
