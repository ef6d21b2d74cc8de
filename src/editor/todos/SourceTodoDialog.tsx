import { flushSync } from 'react-dom';
import {
  buildTodoEmbed,
  type TodoEmbedChoice,
  type TodoReferenceKind,
} from '../../markdown/dialect/todoEmbed';
import { LatePanel } from '../../ui/latePanel/LatePanel';
import type { LinkedItem } from '../../utils/links/itemLinks';
import { LazyInsertTodoDialog } from './LazyInsertTodoDialog';

interface SourceTodoDialogProps {
  readonly kind: TodoReferenceKind;
  readonly sourceNote?: LinkedItem | null;
  readonly onInsert: (prefix: string, suffix: string, placeholder: string) => void;
  readonly onClose: () => void;
}

/** Puts a todo or a list of todos into the Markdown source. */
export function SourceTodoDialog({ kind, sourceNote, onInsert, onClose }: SourceTodoDialogProps) {
  const insert = (choice: TodoEmbedChoice) => {
    // An open dialog holds the focus, which the text needs.
    flushSync(onClose);
    onInsert(`\n\n${buildTodoEmbed(choice).markdown}\n\n`, '', '');
  };
  return (
    <LatePanel isOpen onClose={onClose}>
      <LazyInsertTodoDialog
        open
        initialKind={kind}
        sourceNote={sourceNote}
        onSelect={insert}
        onClose={onClose}
      />
    </LatePanel>
  );
}
