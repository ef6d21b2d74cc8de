import type { Connection } from '../Connection';
import { numberProperty } from '../properties';

/** On a busy computer a dialog takes seconds to come. */
const PATIENCE_MS = 30_000;

/** Ties the first window that the process shows to `parent`, as dialogs do that know whose they are. */
export function keepInFront(connection: Connection, parent: number, processId: number): void {
  const { root } = connection;
  const look = async () => {
    for (const window of await connection.readNumbers(root, '_NET_CLIENT_LIST')) {
      const [owner] = await connection.readNumbers(window, '_NET_WM_PID').catch(() => []); // it has just gone
      if (owner !== processId) continue;
      finish();
      connection.write(window, numberProperty('WM_TRANSIENT_FOR', 'WINDOW', [parent]));
      return;
    }
  };
  const lookAgain = () => void look().catch(() => finish()); // the X server has gone
  const stop = connection.listen(root, (event) => {
    if (event.name === 'PropertyNotify' && event.atom === connection.toAtom('_NET_CLIENT_LIST')) lookAgain();
  });
  const timer = setTimeout(() => finish(), PATIENCE_MS);
  const finish = () => {
    clearTimeout(timer);
    stop();
  };
  lookAgain();
}
