/*
 * Compares two window states field by field and lists the matching events in a fixed order, from
 * visibility to focus.
 */
import type { WindowState } from '../../thread/protocol';

type Change =
  'show' | 'hide' | 'focus' | 'blur' | 'move' | 'resize' | 'minimize' | 'restore' | 'maximize' | 'unmaximize';

/** The events that lead from one reported state to the next. */
export function differences(before: WindowState, after: WindowState): readonly Change[] {
  // Stays empty for equal states. One step can yield several: from 800x600 at 0,0 to maximized
  // 1920x1080 at 0,0 gives `maximize`, then `resize`, but no `move`.
  const changes: Change[] = [];
  if (before.isVisible !== after.isVisible) changes.push(after.isVisible ? 'show' : 'hide');
  if (before.isMinimized !== after.isMinimized) changes.push(after.isMinimized ? 'minimize' : 'restore');
  if (before.isMaximized !== after.isMaximized) changes.push(after.isMaximized ? 'maximize' : 'unmaximize');
  if (before.bounds.width !== after.bounds.width || before.bounds.height !== after.bounds.height) {
    changes.push('resize');
  }
  if (before.bounds.x !== after.bounds.x || before.bounds.y !== after.bounds.y) changes.push('move');
  if (before.isFocused !== after.isFocused) changes.push(after.isFocused ? 'focus' : 'blur');
  return changes;
}
