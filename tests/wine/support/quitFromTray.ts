import { setTimeout as sleep } from 'node:timers/promises';
import { LISTENER_TITLE } from '../../../core/shell/thread/win32/listener/MessageWindow';
import { User } from './User';

// Quits the program as a user does. On a busy computer a click can come before the icon.

const user = await User.come();
while (user.hasWindow(LISTENER_TITLE)) {
  await user.chooseLastFromTray();
  await sleep(1000);
}
