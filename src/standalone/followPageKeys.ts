import type { CardTarget } from '../../common/types/widgets/desktopCard';
import { requireBridge } from '../api/bridge';
import { EarlyWords } from '../editor/note/earlyWords';
import { createNoteElsewhere, createNoteInWindow } from '../shell/toolbar/jotNote';
import { reportResult } from '../ui/notify/notify';
import { hearPageKeys } from '../utils/shortcuts/hearPageKeys';

/** New notes and todos open in the main window. Until that has the keyboard, the user types for them here. */
export function followPageKeys(): () => void {
  return hearPageKeys({
    'new-note': () => createNoteElsewhere((newNoteId) => openInMain({ newNoteId })),
    'new-todo': startTodoInMain,
    'quick-input': createNoteInWindow,
  });
}

async function startTodoInMain(): Promise<void> {
  const words = new EarlyWords();
  const newTodo = crypto.randomUUID();
  void words.belongElsewhere(newTodo);
  if (!(await openInMain({ newTodo }))) words.giveUp();
}

async function openInMain(target: CardTarget): Promise<boolean> {
  return reportResult(await requireBridge().widgets.openInMain(target), '打开主窗口');
}
