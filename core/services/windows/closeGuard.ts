import { isGoingOnEditing } from '../../../common/goesOnEditing';
import type { DesktopWindow } from '../../shell';
import { saveWindow } from '../../utils/windows/saveWindows';

/** However a window is closed, it stays until its page has saved. */
export function guardClose(window: DesktopWindow, whenNotSaved: (error: unknown) => void): void {
  let state: 'open' | 'saving' | 'saved' = 'open';

  const saveAndClose = async () => {
    try {
      await saveWindow(window);
      state = 'saved';
    } catch (error) {
      state = 'open';
      if (!isGoingOnEditing(error)) whenNotSaved(error);
      return;
    }
    window.close();
    // Somebody else can have held it back.
    state = 'open';
  };

  window.on('close', (event) => {
    if (state === 'saved') return;
    event.preventDefault();
    if (state === 'saving') return;
    state = 'saving';
    void saveAndClose();
  });
}
