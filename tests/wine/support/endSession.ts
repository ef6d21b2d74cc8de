import { loadSystemLibraries } from '../../../core/shell/thread/win32/libraries';
import { LISTENER_TITLE } from '../../../core/shell/thread/win32/listener/MessageWindow';
import { SystemListener } from '../../../core/shell/thread/win32/SystemListener';

// The system asks the windows of a program to end. The program exits without a word to its listener, which Node.js
// waits for even while it waits itself.

await SystemListener.start((event) => {
  if (event === 'sessionEnds') process.exit(7);
});
const { user32 } = await loadSystemLibraries();
const find = user32<(kind: null, title: string) => number>('uintptr FindWindowW(str16, str16)');
const post = user32<(...args: number[]) => number>('int PostMessageW(uintptr, uint, uintptr, intptr)');
const WM_ENDSESSION = 0x16;
post(find(null, LISTENER_TITLE), WM_ENDSESSION, 1, 0);
