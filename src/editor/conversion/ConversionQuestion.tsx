import { useStore } from 'zustand';
import type { NoteEditing } from '../note/NoteEditing';
import { NoteConversionDialog } from './NoteConversionDialog';
import type { TypeConversion } from './TypeConversion';

interface ConversionQuestionProps {
  readonly editing: NoteEditing;
  readonly conversion: TypeConversion;
}

/** The dialog of a conversion, whenever that has something to ask. */
export function ConversionQuestion({ editing, conversion }: ConversionQuestionProps) {
  const { question, isOpen, isDesigning } = useStore(conversion.store);
  const title = useStore(editing.store, (state) => state.title);
  if (!question) return null;
  return (
    <NoteConversionDialog
      open={isOpen}
      onClose={conversion.answer}
      conversionType={question.target === 'whiteboard' ? 'markdown-to-whiteboard' : 'whiteboard-to-markdown'}
      noteTitle={title}
      loading={isDesigning}
      loadingText="AI 正在分析并生成图表"
    />
  );
}
