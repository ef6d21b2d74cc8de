import type { SystemLibraries } from '../libraries';

type Heard = (wParam: number, lParam: number) => void;
type WindowProcedure = (window: number, message: number, wParam: number, lParam: number) => number;

/** Nobody sees it. */
export const LISTENER_TITLE = 'Zezar listener';
const PROCEDURE = -4;
const MESSAGE_SIZE = 48;
const TICK = 1;
const TICK_MS = 1000;
/** Comes each second, also while a menu is open. */
export const WM_TIMER = 0x113;
const PER_MONITOR_AWARE = -4;
const ALLOW = 1;

/**
 * A window that never shows, which the system and other programs tell what happens. It is no message-only window: those
 * miss what is told to all.
 */
export class MessageWindow {
  readonly handle: number;
  private readonly listeners = new Map<number, Heard>();

  constructor(private readonly libraries: SystemLibraries) {
    const { koffi, user32 } = libraries;
    // Sizes and places would be those of a display without scaling.
    user32<(awareness: number) => number>('intptr SetThreadDpiAwarenessContext(intptr)')(PER_MONITOR_AWARE);

    const create = user32<(...args: (number | string)[]) => number>(
      'uintptr CreateWindowExW(uint32, str16, str16, uint32, int, int, int, int, uintptr, uintptr, uintptr, uintptr)',
    );
    // A kind of its own would stay behind when this thread has gone, and lead the next one's window astray.
    this.handle = create(0, 'Static', LISTENER_TITLE, 0, 0, 0, 0, 0, 0, 0, 0, 0);
    if (!this.handle) throw new Error('The system gives no window');

    const answerByDefault = user32<WindowProcedure>('intptr DefWindowProcW(uintptr, uint, uintptr, intptr)');
    const procedure: WindowProcedure = (window, message, wParam, lParam) => {
      const heard = this.listeners.get(message);
      if (!heard) return answerByDefault(window, message, wParam, lParam);
      heard(wParam, lParam);
      return 0;
    };
    const type = koffi.proto('intptr __stdcall WindowProcedure(uintptr, uint, uintptr, intptr)');
    const replace = user32<(window: number, place: number, procedure: unknown) => number>(
      'intptr SetWindowLongPtrW(uintptr, int, void *)',
    );
    replace(this.handle, PROCEDURE, koffi.register(procedure, koffi.pointer(type)));
  }

  on(message: number, heard: Heard): void {
    this.listeners.set(message, heard);
  }

  /** For a message that has a name and no fixed number. */
  onNamed(name: string, heard: Heard): void {
    const { user32 } = this.libraries;
    const message = user32<(name: string) => number>('uint RegisterWindowMessageW(str16)')(name);
    // Started as administrator, the program would not hear it from ordinary programs.
    const filter = user32<(...args: number[]) => number>(
      'int ChangeWindowMessageFilterEx(uintptr, uint, uint32, uintptr)',
    );
    filter(this.handle, message, ALLOW, 0);
    this.on(message, heard);
  }

  /** Waits for messages and hands them out until `end`. Nothing else runs on this thread meanwhile. */
  run(tick: () => void): void {
    const { user32 } = this.libraries;
    // Into plain memory: when the process ends meanwhile, no object can be made any more.
    const message = Buffer.alloc(MESSAGE_SIZE);
    const next = user32<(message: Buffer, ...filter: number[]) => number>(
      'int GetMessageW(void *, uintptr, uint, uint)',
    );
    const dispatch = user32<(message: Buffer) => number>('intptr DispatchMessageW(void *)');
    // Node.js cannot end a thread that waits in the system, and a process that exits waits for its threads.
    const setTimer = user32<(...args: number[]) => number>(
      'uintptr SetTimer(uintptr, uintptr, uint, uintptr)',
    );
    setTimer(this.handle, TICK, TICK_MS, 0);
    while (next(message, 0, 0, 0) > 0) {
      tick();
      dispatch(message);
    }
    // Before the procedure goes: whatever is still sent to the window would call what is no more.
    user32<(window: number) => number>('int DestroyWindow(uintptr)')(this.handle);
  }

  end(): void {
    this.libraries.user32<(code: number) => void>('void PostQuitMessage(int)')(0);
  }
}
