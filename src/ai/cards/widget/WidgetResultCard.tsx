/*
 * Shows a finished widget action with a preview of the widget and buttons for what comes next.
 * Undoing moves the local state from 'idle' through 'busy' to 'done', where a reverted row
 * replaces the whole card. The work itself is in widgetResultActions, whose undo and insert report
 * their own failures, so the card handles only the outcome of the undo.
 */
import { Suspense, useContext, useState } from 'react';
import type { WidgetActionResult } from '../../../../common/types/ai/conversation';
import { SuccessIcon } from '../../../icons/controlIcons';
import type { MainState } from '../../../store/main/mainState';
import { StandaloneContext } from '../../../store/standaloneContext';
import { useStore } from '../../../store/useStore';
import { openWidgetInstance } from '../../../store/widgets/widgetViews';
import { findNoteById } from '../../../utils/notes/noteLookup';
import { LazyWidgetFrame } from '../../../widgets/frame/LazyWidgetFrame';
import { ActionRevertedRow, resultText } from '../actionRows';
import type { CardProps } from '../cardProps';
import { CardFrame } from '../parts/CardFrame';
import { CardButton, CardLine, CardTitle } from '../parts/cardParts';
import { askToGoOnFixing, insertWidgetInto, undoWidget } from './widgetResultActions';

interface WidgetResultCardProps extends Pick<CardProps, 'action' | 'compact'> {
  readonly result: WidgetActionResult;
}

/** A widget that has been made or changed, and what can be done with it next. */
export function WidgetResultCard({ action, result, compact }: WidgetResultCardProps) {
  const [undoing, setUndoing] = useState<'idle' | 'busy' | 'done'>('idle');
  // Null unless a markdown note is selected, which also hides the insert button.
  const noteId = useStore(selectMarkdownNoteId);
  const isMainWindow = useContext(StandaloneContext) === null;
  // Stands below the hooks, since React needs the same hooks to run on every render.
  if (undoing === 'done') return <ActionRevertedRow action={action} />;

  const { instanceId } = result;
  // The card shows just the first problem, and its presence brings up the button to go on fixing,
  // which sends all of them.
  const problem = result.remainingProblems?.[0];
  const isUpdate = action.name === 'update_widget';
  const undo = async () => {
    // Set before the wait, so that the undo button stays disabled until the answer is there.
    setUndoing('busy');
    // undoWidget answers false instead of throwing, so a failed undo returns to 'idle' and can be
    // tried again.
    setUndoing((await undoWidget(result, isUpdate)) ? 'done' : 'idle');
  };
  return (
    <CardFrame
      action={action}
      compact={compact}
      state={
        <>
          <SuccessIcon color="success" sx={{ fontSize: 14 }} />
          完成
        </>
      }
      aside={
        <CardButton disabled={undoing === 'busy'} onClick={undo}>
          撤销
        </CardButton>
      }
      buttons={
        <>
          {problem && <CardButton onClick={() => askToGoOnFixing(result)}>继续修复</CardButton>}
          {!isUpdate && noteId !== null && (
            <CardButton onClick={() => insertWidgetInto(noteId, result)}>插入当前笔记</CardButton>
          )}
          {instanceId && isMainWindow && (
            <CardButton isPrimary onClick={() => openWidgetInstance(instanceId)}>
              打开
            </CardButton>
          )}
        </>
      }
    >
      <CardTitle>{resultText(action)}</CardTitle>
      {problem && <CardLine tone="error">{`还有问题：${problem}`}</CardLine>}
      {instanceId && (
        <Suspense>
          <LazyWidgetFrame
            instanceId={instanceId}
            surface="preview"
            minHeight={48}
            maxHeight={compact ? 220 : 320}
            showErrors={false}
          />
        </Suspense>
      )}
    </CardFrame>
  );
}

function selectMarkdownNoteId({ notes, selectedNoteId }: MainState): number | null {
  const note = findNoteById(notes, selectedNoteId);
  // A note without a note_type counts as markdown, so such a note with id 7 gives 7, while a note
  // of another type gives null, as does no note at all.
  return note && (note.note_type ?? 'markdown') === 'markdown' ? note.id : null;
}
