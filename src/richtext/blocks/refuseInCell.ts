import type { CommandProps } from '@tiptap/core';
import { notifyInfo } from '../../ui/notify/notify';
import { isInCell } from '../schema/cells';

/** Whether a cell is to hold what it would lose when the note is opened again. A selection of several cells means the table. */
export function refuseInCell({ tr: { selection }, dispatch }: CommandProps): boolean {
  const isRefused = selection.ranges.length === 1 && isInCell(selection.$from) && isInCell(selection.$to);
  if (isRefused && dispatch) notifyInfo('单元格里只能写文字，放不下列表、标题、引用和代码块');
  return isRefused;
}
