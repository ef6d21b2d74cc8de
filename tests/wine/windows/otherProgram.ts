import { loadSystemLibraries } from '../../../core/shell/thread/win32/libraries';

/** What the program whose windows are held by ours is asked to do. */
export interface NewWindow {
  readonly title: string;
  readonly className?: string;
  readonly owner?: number;
}

const STYLE = 0x10cf0000; // a visible window with everything that belongs to one

/** Opens the windows that its parent asks for. "hang" makes it answer nobody any more. */
export async function beOtherProgram(): Promise<void> {
  const { koffi, user32 } = await loadSystemLibraries();
  const WindowClass = koffi.struct({
    style: 'uint',
    procedure: 'void *',
    classExtra: 'int',
    windowExtra: 'int',
    instance: 'uintptr',
    icon: 'uintptr',
    cursor: 'uintptr',
    brush: 'uintptr',
    menu: 'str16',
    name: 'str16',
  });
  const register = koffi.load('user32.dll').func('RegisterClassW', 'uint16', [koffi.pointer(WindowClass)]);
  const procedure = koffi.load('user32.dll').symbol('DefWindowProcW');
  const create = user32<(...args: (number | string)[]) => number>(
    'uintptr CreateWindowExW(uint32, str16, str16, uint32, int, int, int, int, uintptr, uintptr, uintptr, uintptr)',
  );
  const peek = user32<
    (message: Uint8Array, window: number, first: number, last: number, how: number) => number
  >('int PeekMessageW(_Out_ uint8 *, uintptr, uint, uint, uint)');
  const dispatch = user32<(message: Uint8Array) => number>('intptr DispatchMessageW(uint8 *)');

  const message = new Uint8Array(64);
  setInterval(() => {
    while (peek(message, 0, 0, 0, 1)) dispatch(message);
  }, 5);

  const classes = new Set<string>();
  process.on('message', (wish: NewWindow | 'hang') => {
    if (wish === 'hang') {
      process.send?.('hangs', () => {
        for (;;); // until it is killed
      });
      return;
    }
    const { title, className = 'Page', owner = 0 } = wish;
    if (!classes.has(className)) register({ procedure, name: className });
    classes.add(className);
    process.send?.(create(0, className, title, STYLE, 100, 100, 600, 400, owner, 0, 0, 0));
  });
}
