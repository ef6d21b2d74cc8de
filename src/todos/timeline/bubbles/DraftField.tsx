import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import TextField from '@mui/material/TextField';
import { type KeyboardEvent, useEffect, useEffectEvent, useRef, useState } from 'react';
import { markdownToTyped } from '../../../markdown/text/typedText';
import { isMac } from '../../../store/main/isMac';
import { isImeComposing } from '../../../utils/dom/isImeComposing';
import { putCaretAtEnd } from '../../../utils/dom/putCaretAtEnd';
import { useBubbleHost } from './BubbleHost';
import type { Draft } from './BubbleLayers';

/** The text of a note, edited where it is shown. */
export function DraftField({ draft: { text, saving, isLate = false } }: { readonly draft: Draft }) {
  const { layers } = useBubbleHost();
  const field = useRef<HTMLTextAreaElement>(null);
  const [typed] = useState(() => markdownToTyped(text));
  const [words, setWords] = useState(typed.text);
  const takeFocus = useEffectEvent(() => {
    const area = field.current;
    // What could not be saved comes back by itself, and the user may be writing the next record.
    if (!area || (isLate && document.activeElement?.matches(':read-write'))) return;
    area.focus({ preventScroll: true });
    putCaretAtEnd(area);
  });
  // Also after a failed save, during which the field lost the focus.
  useEffect(() => {
    if (!saving) takeFocus();
  }, [saving]);

  const saveByKey = (event: KeyboardEvent) => {
    if (event.key !== 'Enter' || !(event.ctrlKey || event.metaKey) || isImeComposing(event)) return;
    event.preventDefault();
    void layers.saveDraft();
  };
  return (
    <TextField
      multiline
      fullWidth
      size="small"
      minRows={3}
      maxRows={14}
      inputRef={field}
      value={words}
      disabled={saving}
      onChange={({ target }) => {
        setWords(target.value);
        layers.setDraftText(typed.write(target.value));
      }}
      onKeyDown={saveByKey}
      slotProps={{
        htmlInput: { 'aria-label': '编辑记录' },
        input: { sx: { fontSize: '14px', lineHeight: 1.6 } },
      }}
    />
  );
}

export function DraftButtons({ draft: { saving } }: { readonly draft: Draft }) {
  const { layers } = useBubbleHost();
  return (
    <>
      <Box className="item-caption" sx={{ flex: 1 }}>{`${isMac ? '⌘' : 'Ctrl'} + Enter 保存 · Esc 取消`}</Box>
      <Button size="small" disabled={saving} onClick={layers.dropDraft}>
        取消
      </Button>
      <Button size="small" variant="contained" disabled={saving} onClick={layers.saveDraft}>
        {saving ? '保存中…' : '保存'}
      </Button>
    </>
  );
}
