import { useStore } from 'zustand';
import type { NoteEditing } from '../note/NoteEditing';
import { NoteConversionDialog } from './NoteConversionDialog';
import type { ConversionChoice, TypeConversion } from './TypeConversion';

interface ConversionQuestionProps {
  readonly editing: NoteEditing;
  readonly conversion: TypeConversion;
}

/** The dialog of a conversion, whenever that has something to ask. */
export function ConversionQuestion({ editing, conversion }: ConversionQuestionProps) {
  const { question, isOpen, isDesigning } = useStore(conversion.store);
  const title = useStore(editing.store, (state) => state.title);
  if (!question) return null;
  const isToBoard = question.target === 'whiteboard';
  const answer = (choice: ConversionChoice) => {
    void conversion.answer(choice);
    if (isToBoard && choice === true) setTimeout(leaveText);
  };
  return (
    <NoteConversionDialog
      open={isOpen}
      onClose={answer}
      conversionType={isToBoard ? 'markdown-to-whiteboard' : 'whiteboard-to-markdown'}
      noteTitle={title}
      loading={isDesigning}
      loadingText="AI 正在分析并生成图表"
    />
  );
}

/** The dialog gives the keyboard back to the title. Who begins to draw before the board stands would write there. */
function leaveText(): void {
  if (document.activeElement instanceof HTMLElement) document.activeElement.blur();
}
