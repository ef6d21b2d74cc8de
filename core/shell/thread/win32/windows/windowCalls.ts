/*
 * Binds functions of user32 to typed calls and gathers them in one object, from which
 * `WindowCalls` takes its type. Questions run directly and answer at once, while changes that may
 * wait for another process go through `onOtherThread` and answer promises. Areas and the pointer
 * are read with the thread's DPI awareness switched for that moment, so that both come in the same
 * pixels and `toPoint` can compare them.
 */
import type { KoffiFunc } from 'koffi';
import type { Bounds, Point } from '../../../../../common/types/system/window';
import type { SystemLibraries } from '../libraries';

/** The system's number of a window; 0 is none. */
export type Handle = number;

/** What the system tells and does about the windows of other programs. */
export type WindowCalls = ReturnType<typeof bindWindowCalls>;

type User32 = SystemLibraries['user32'];

const OWNER = 4;
const PER_MONITOR_AWARE = -3;
/**
 * In UTF-16 units, with the closing null among them: a longer title is cut after 511.
 */
const LONGEST_TITLE = 512;

export function bindWindowCalls({ user32 }: SystemLibraries) {
  return {
    exists: user32<(window: Handle) => number>('int IsWindow(uintptr)'),
    isVisible: user32<(window: Handle) => number>('int IsWindowVisible(uintptr)'),
    isMinimized: user32<(window: Handle) => number>('int IsIconic(uintptr)'),
    getLong: user32<(window: Handle, index: number) => number>('int32 GetWindowLongW(uintptr, int)'),
    getForeground: user32<() => Handle>('uintptr GetForegroundWindow()'),
    allowForeground: user32<(processId: number) => number>('int AllowSetForegroundWindow(uint32)'),
    ...bindSearch(user32),
    ...bindPixels(user32),
    ...bindChanges(user32),
  };
}

function bindSearch(user32: User32) {
  // A null class or title matches any. With 0 as parent the search goes through the top-level
  // windows, starting behind the last one given.
  const findNext = user32<(...parentAndLast: [Handle, Handle, string | null, null]) => Handle>(
    'uintptr FindWindowExW(uintptr, uintptr, str16, str16)',
  );
  const readProcess = user32<(window: Handle, processId: Uint32Array) => number>(
    'uint32 GetWindowThreadProcessId(uintptr, _Out_ uint32 *)',
  );
  const readTitle = user32<(window: Handle, text: Uint16Array, length: number) => number>(
    'int GetWindowTextW(uintptr, _Out_ uint16 *, int)',
  );
  const getRelated = user32<(window: Handle, relation: number) => Handle>('uintptr GetWindow(uintptr, uint)');

  const getOwner = (window: Handle) => getRelated(window, OWNER);
  // The function's own answer is the thread, so the process number comes through the array. It
  // starts at 0, which is also the answer when nothing is written.
  const getProcess = (window: Handle) => {
    const processId = new Uint32Array(1);
    readProcess(window, processId);
    return processId[0] ?? 0;
  };
  return {
    getOwner,
    getProcess,
    getTitle(window: Handle): string {
      const text = new Uint16Array(LONGEST_TITLE);
      // The answer is the length without the closing null: 3 for `Own`, so the rest of the buffer
      // stays out. No title gives 0 and thus an empty string.
      return String.fromCharCode(...text.subarray(0, readTitle(window, text, text.length)));
    },
    findByClass: (className: string) => findNext(0, 0, className, null),
    /** The windows of a process that belong to no other window. */
    listWindows(processId: number): Handle[] {
      const found: Handle[] = [];
      for (let window = findNext(0, 0, null, null); window; window = findNext(0, window, null, null)) {
        // Dialogs and other owned windows are top-level too, so the owner has to be asked for to
        // leave them out.
        if (getProcess(window) === processId && !getOwner(window)) found.push(window);
      }
      return found;
    },
  };
}

/** In true pixels. Otherwise the system scales them for this process, which knows nothing of displays. */
function bindPixels(user32: User32) {
  const setAwareness = user32<(context: number) => number>('intptr SetThreadDpiAwarenessContext(intptr)');
  const readArea = user32<(window: Handle, edges: Int32Array) => number>(
    'int GetWindowRect(uintptr, _Out_ int32 *)',
  );
  const readPointer = user32<(point: Int32Array) => number>('int GetCursorPos(_Out_ int32 *)');

  // The awareness belongs to the thread, not to the call, so the former one is put back for
  // whatever runs next. `read` must finish before it returns, or it would measure in the wrong
  // pixels.
  const inPixels = (read: () => void) => {
    const before = setAwareness(PER_MONITOR_AWARE);
    read();
    setAwareness(before);
  };
  return {
    getArea(window: Handle): Bounds {
      const edges = new Int32Array(4);
      inPixels(() => readArea(window, edges));
      // The system gives edges, not a size: 100, 50, 900, 650 becomes x 100, y 50, width 800,
      // height 600. On displays left of or above the main one they can be negative, hence signed
      // numbers.
      const [left = 0, top = 0, right = 0, bottom = 0] = edges;
      return { x: left, y: top, width: right - left, height: bottom - top };
    },
    getPointer(): Point {
      const point = new Int32Array(2);
      inPixels(() => readPointer(point));
      const [x = 0, y = 0] = point;
      return { x, y };
    },
  };
}

/** All but the first may wait for the window's own process. They do so on another thread. */
function bindChanges(user32: User32) {
  /** Answers 0 when the system refuses. Otherwise the window follows once its process comes to it. */
  const show: (window: Handle, how: number) => number = user32('int ShowWindowAsync(uintptr, int)');
  // Answers the former value, so a 0 can mean either failure or that the value was 0 before.
  const setLong = user32<(window: Handle, index: number, value: number) => number>(
    'int32 SetWindowLongW(uintptr, int, int32)',
  );
  // The rest must be five numbers in this order: x, y, width, height, flags.
  const setPosition = user32<(window: Handle, after: number, ...placeAndFlags: number[]) => number>(
    'int SetWindowPos(uintptr, intptr, int, int, int, int, uint)',
  );
  const setAlpha = user32<(window: Handle, colorKey: number, alpha: number, flags: number) => number>(
    'int SetLayeredWindowAttributes(uintptr, uint32, uint8, uint32)',
  );
  const setForeground = user32<(window: Handle) => number>('int SetForegroundWindow(uintptr)');
  return {
    show,
    setLong: onOtherThread(setLong),
    // Where the system's numbers have 32 bits, there is only the one above.
    setOwner: onOtherThread(
      process.arch === 'ia32'
        ? setLong
        : user32<typeof setLong>('intptr SetWindowLongPtrW(uintptr, int, intptr)'),
    ),
    setPosition: onOtherThread(setPosition),
    setAlpha: onOtherThread(setAlpha),
    setForeground: onOtherThread(setForeground),
  };
}

/**
 * Koffi runs the call on a worker thread and takes the callback as the last argument. The promise
 * rejects when the call itself fails; a refusal by the system still resolves, and the caller has
 * to read it from the number.
 */
function onOtherThread<Args extends unknown[]>(called: KoffiFunc<(...args: Args) => number>) {
  return (...args: Args): Promise<number> =>
    new Promise((resolve, reject) => {
      const answered = (error: unknown, answer: number) => (error ? reject(error) : resolve(answer));
      called.async(...args, answered);
    });
}
