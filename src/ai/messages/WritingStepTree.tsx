/*
 * Shows the writing of a long text as a frame with a heading, its steps and, at the end, a button
 * to the saved note. The steps arrive as a flat list. One of them is the root, which gives the
 * heading, the planned number of chapters and the note; those that name it as their parent become
 * the lines.
 */
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import Chip from '@mui/material/Chip';
import Typography from '@mui/material/Typography';
import type { ReactNode } from 'react';
import type { StepNode } from '../../../common/types/ai/conversation';
import { ZezarNoteIcon } from '../../icons/appIcons';
import { ChatMarkdown } from './ChatMarkdown';
import { StepMark, WritingStepNode } from './WritingStepNode';

interface WritingStepTreeProps {
  readonly steps: readonly StepNode[];
  readonly renderContent?: (content: string) => ReactNode;
  readonly onOpenNote: (noteId: string | number) => void;
}

/**
 * Defined once out here, so that callers pass the same function at every render.
 */
export const renderStepContent = (content: string) => <ChatMarkdown content={content} />;

/** How a long text came about, chapter by chapter. */
export function WritingStepTree({ steps, renderContent, onOpenNote }: WritingStepTreeProps) {
  // Without a step marked as root, one whose parent is 0 takes its place. Comparing as strings
  // lets 0 and "0" both match, but not a missing parent.
  const root =
    steps.find(({ stepType }) => stepType === 'root') ??
    steps.find(({ parentId }) => String(parentId) === '0');
  if (!root) return null;
  // Direct children only, in the order of the list; steps further down are not drawn.
  const children = steps.filter(({ parentId }) => parentId === root.id);
  // Other kinds of step get a line but don't count as chapters. With two of three sections done
  // and a total of 5, the chip reads "2/5 章".
  const written = children.filter(({ stepType, status }) => stepType === 'section' && status === 'done');
  const { total, noteId, noteTitle } = root.meta ?? {};

  // The chip needs a total above zero. The button needs a finished root as well as a note id, so
  // it isn't offered while the text is still being written.
  return (
    <Box sx={frameSx}>
      <Box sx={{ display: 'flex', alignItems: 'center', gap: '8px', padding: '2px 4px 6px' }}>
        <StepMark status={root.status} />
        <Typography sx={{ flex: 1, fontSize: '13.5px', fontWeight: 700 }}>{root.title}</Typography>
        {Number(total) > 0 && <Chip size="small" label={`${written.length}/${total} 章`} />}
      </Box>
      {children.map((node) => (
        <WritingStepNode key={node.id} node={node} renderContent={renderContent} />
      ))}
      {root.status === 'done' && Boolean(noteId) && (
        <Button
          size="small"
          startIcon={<ZezarNoteIcon />}
          onClick={() => onOpenNote(String(noteId))}
          sx={{ marginTop: '4px', textAlign: 'left' }}
        >
          {`已保存为笔记：${noteTitle || '点击打开'}`}
        </Button>
      )}
    </Box>
  );
}

/**
 * The fixed width keeps the frame steady as steps open and close; a narrower column still limits
 * it.
 */
const frameSx = {
  width: '560px',
  maxWidth: '100%',
  padding: '8px',
  border: '1px solid',
  borderColor: 'divider',
  borderRadius: '12px',
} as const;
