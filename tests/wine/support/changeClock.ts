/*
 * Posts WM_TIMECHANGE to the listener's window and checks that the process leaves its former time
 * zone. Exit code 7 means that dates no longer show +1400, 2 that they still do, and 1 that the
 * former zone was not in force at the start.
 */
import { loadSystemLibraries } from '../../../core/shell/thread/win32/libraries';
import { LISTENER_TITLE } from '../../../core/shell/thread/win32/listener/MessageWindow';
import { SystemListener } from '../../../core/shell/thread/win32/SystemListener';
import { askForTimeZone } from '../../../core/utils/time/followTimeZone';

// The process was started in a time zone where the computer no longer is.

const FORMER = 'Pacific/Kiritimati';
process.env.TZ = FORMER;
delete process.env.TZ;
// Dates must still show the former zone after the variable is gone, or the end would prove
// nothing.
if (!String(new Date()).includes('+1400')) process.exit(1);

await SystemListener.start((event) => {
  if (event !== 'clockChanged') return;
  void askForTimeZone(() => process.exit(String(new Date()).includes('+1400') ? 2 : 7));
});
const { user32 } = await loadSystemLibraries();
const find = user32<(kind: null, title: string) => number>('uintptr FindWindowW(str16, str16)');
const post = user32<(...args: number[]) => number>('int PostMessageW(uintptr, uint, uintptr, intptr)');
const WM_TIMECHANGE = 0x1e;
// The window is found by its title, so the listener has to be started before.
post(find(null, LISTENER_TITLE), WM_TIMECHANGE, 0, 0);
