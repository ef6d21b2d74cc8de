/*
 * Draws a strip that names an unfinished draft, with one button to go on with it and one to drop
 * it. It keeps nothing itself: both buttons hand the draft's id to the host, which decides what
 * happens next.
 */
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import type { CSSObject, Theme } from '@mui/material/styles';
import { messagesZhCN } from '../../i18n/messagesZhCN';
import { CloseIcon } from '../../icons/controlIcons';
import { CompactIconButton } from '../../ui/CompactIconButton';
import { ellipsisSx } from '../../ui/styles/ellipsisSx';
import { onFirstClick } from '../../utils/dom/onFirstClick';
import { stripMarkdownToPreviewText } from '../../utils/previews/previewText';
import type { TodoDraft } from '../form/todoFormValues';

interface LeftTodoProps {
  readonly draft: TodoDraft;
  /**
   * Both callbacks get the id of the draft shown here, not of the one being typed in the form.
   */
  readonly onContinue: (id: TodoDraft['id']) => void;
  readonly onDrop: (id: TodoDraft['id']) => void;
}

const TEXTS = messagesZhCN.todo.dialog;

/** Offers a new todo that was left before it was created. Another one may take its place at the first click. */
export function LeftTodo({ draft: { id, values }, onContinue, onDrop }: LeftTodoProps) {
  // The description stands in, without its markdown, when the content is empty or only spaces. The
  // same text is the tooltip, because the strip may cut it short.
  const text = values.content.trim() || stripMarkdownToPreviewText(values.description);
  return (
    <Box role="group" aria-label={TEXTS.left} sx={boxSx}>
      <Box sx={{ ...ellipsisSx, flex: 1 }} title={text}>
        {`${TEXTS.left}：${text}`}
      </Box>
      <Button size="small" onClick={onFirstClick(() => onContinue(id))}>
        {TEXTS.continueLeft}
      </Button>
      <CompactIconButton title={TEXTS.dropLeft} onClick={onFirstClick(() => onDrop(id))}>
        <CloseIcon />
      </CompactIconButton>
    </Box>
  );
}

/**
 * As a function it takes its colours from the current theme.
 */
function boxSx({ palette, custom }: Theme): CSSObject {
  return {
    display: 'flex',
    alignItems: 'center',
    gap: '4px',
    marginBottom: '12px',
    padding: '3px 6px 3px 12px',
    borderRadius: '8px',
    fontSize: '13px',
    color: palette.text.secondary,
    backgroundColor: custom.surface.inset,
  };
}
