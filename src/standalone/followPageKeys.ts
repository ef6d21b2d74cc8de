import { createNoteInWindow } from '../shell/toolbar/jotNote';
import { hearPageKeys } from '../utils/shortcuts/hearPageKeys';

/** New notes and todos of the main window are the core's business. */
export function followPageKeys(): () => void {
  return hearPageKeys((action) => {
    if (action !== 'quick-input') return false;
    void createNoteInWindow();
    return true;
  });
}
