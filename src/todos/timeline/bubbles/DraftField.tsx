/*
 * Lets the user edit a note's text in place and add files to it, with the buttons for saving and
 * cancelling. The field holds its own state for the words and the new files. Typing, removing a
 * chip and adding files all go through one function, which updates that state and hands the
 * combined text to the layers, so a save by key or button passes no text along. Dropped and pasted
 * files are stored first and join the draft only if it is still open and not being saved.
 */
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import TextField from '@mui/material/TextField';
import { type KeyboardEvent, type RefObject, useEffect, useEffectEvent, useRef, useState } from 'react';
import { storeEach } from '../../../markdown/paste/storeEach';
import { markdownToTyped } from '../../../markdown/text/typedText';
import { isMac } from '../../../store/main/isMac';
import { makeId } from '../../../store/main/makeId';
import { finishBeforeSaving } from '../../../store/saving/saveBarrier';
import { AttachmentChips } from '../../../ui/attachments/AttachmentChips';
import { type PendingAttachment, storeFile } from '../../../ui/attachments/storeFile';
import { takeDroppedFiles, takePastedFiles } from '../../../ui/attachments/takeFiles';
import { withFiles } from '../../../ui/attachments/toNoteContent';
import { notifyWarning } from '../../../ui/notify/notify';
import { isImeComposing } from '../../../utils/dom/isImeComposing';
import { putCaretAtEnd } from '../../../utils/dom/putCaretAtEnd';
import { useLatest } from '../../../utils/hooks/useLatest';
import { useBubbleHost } from './BubbleHost';
import type { Draft } from './BubbleLayers';

/** The text of a note, edited where it is shown. */
export function DraftField({ draft }: { readonly draft: Draft }) {
  // A draft without `isLate` takes the focus even from another field the user is writing in.
  const { saving, isLate = false } = draft;
  const { layers } = useBubbleHost();
  const field = useRef<HTMLTextAreaElement>(null);
  const { words, files, change, addFiles } = useDraftContent(draft, field);
  // As an effect event it reads the current `isLate` without being a dependency, so a change of
  // `isLate` alone never moves the focus.
  const takeFocus = useEffectEvent(() => {
    const area = field.current;
    // What could not be saved comes back by itself, and the user may be writing the next record.
    if (!area || (isLate && document.activeElement?.matches(':read-write'))) return;
    // Focusing would otherwise make the browser scroll the field into view.
    area.focus({ preventScroll: true });
    putCaretAtEnd(area);
  });
  // Also after a failed save, during which the field lost the focus.
  useEffect(() => {
    // While `saving` is true the field is disabled and could not take the focus.
    if (!saving) takeFocus();
  }, [saving]);

  const saveByKey = (event: KeyboardEvent) => {
    // Enter alone stays a line break, and during IME composition it confirms the input instead of
    // saving. Ctrl and Meta both work on each platform, though the hint names just one.
    if (event.key !== 'Enter' || !(event.ctrlKey || event.metaKey) || isImeComposing(event)) return;
    event.preventDefault();
    void layers.saveDraft();
  };
  return (
    <Box {...takeDroppedFiles(addFiles)}>
      <TextField
        multiline
        fullWidth
        size="small"
        minRows={3}
        maxRows={14}
        inputRef={field}
        value={words}
        disabled={saving}
        onChange={({ target }) => change(target.value, files)}
        onKeyDown={saveByKey}
        onPaste={takePastedFiles(addFiles)}
        slotProps={{
          htmlInput: { 'aria-label': '编辑记录' },
          input: { sx: { fontSize: '14px', lineHeight: 1.6 } },
        }}
      />
      <AttachmentChips
        isWrapped
        attachments={files}
        onRemove={(id) =>
          change(
            words,
            files.filter((file) => file.id !== id),
          )
        }
      />
    </Box>
  );
}

/** The words, and the files that are new beside them. */
function useDraftContent({ text, saving }: Draft, field: RefObject<HTMLTextAreaElement | null>) {
  const { layers } = useBubbleHost();
  // Converted once, on mount, so a later change of `text` doesn't reset what is being typed.
  // `typed.write` turns the words back before they go to the layers.
  const [typed] = useState(() => markdownToTyped(text));
  const [words, setWords] = useState(typed.text);
  // Starts empty: only files added during this edit get a chip, not those the note already refers
  // to.
  const [files, setFiles] = useState<readonly PendingAttachment[]>([]);
  const change = (nextWords: string, nextFiles: readonly PendingAttachment[]) => {
    setWords(nextWords);
    setFiles(nextFiles);
    layers.setDraftText(withFiles(typed.write(nextWords), nextFiles));
  };
  // Storing takes a while. The `words` and `files` of the closure would be stale afterwards, and
  // writing them back would lose what was typed meanwhile.
  const now = useLatest({ words, files, saving });
  const addFiles = async (given: readonly File[]) => {
    const stored = await finishBeforeSaving(storeEach(given, storeFile));
    if (stored.length === 0) return;
    // `field.current` is null once the editor is gone. The new ids let two copies of one file be
    // removed separately.
    const { current } = now;
    // By then the record can be on its way.
    if (!field.current || current.saving)
      notifyWarning(`记录已经保存，没有放进：${stored.map(({ name }) => name).join('、')}`);
    else change(current.words, [...current.files, ...stored.map((file) => ({ ...file, id: makeId() }))]);
  };
  return { words, files, change, addFiles };
}

/**
 * The layer functions are passed bare, so they have to work without a `this`.
 */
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
