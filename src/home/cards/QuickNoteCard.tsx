/*
 * Takes a quick thought with its attached files and stores both as one note. The card only draws
 * and passes on input; useQuickNote holds the words, the files and the state of the save. A
 * refused save keeps words and files and hands the sending to sendAgain, while a success removes
 * what was sent and offers a link to the new note for a short time.
 */
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import TextField from '@mui/material/TextField';
import { type KeyboardEvent, useState } from 'react';
import type { PageNote } from '../../../common/types/notes/note';
import { EditIcon } from '../../icons/listIcons';
import { isMac } from '../../store/main/isMac';
import { sendAgain } from '../../store/saving/sendAgain';
import { useStore } from '../../store/useStore';
import { readWaitingWords, useWaitingWords } from '../../store/waitingWords';
import { AttachmentChips } from '../../ui/attachments/AttachmentChips';
import { takeDroppedFiles, takePastedFiles } from '../../ui/attachments/takeFiles';
import { toNoteContent } from '../../ui/attachments/toNoteContent';
import { usePendingFiles } from '../../ui/attachments/usePendingFiles';
import { notifyError } from '../../ui/notify/notify';
import { isImeComposing } from '../../utils/dom/isImeComposing';
import { useBriefValue } from '../../utils/hooks/useBriefValue';
import { useCardActions } from '../card/cardContexts';
import { HomeCard } from '../card/HomeCard';
import { smallSx, TextButton } from '../card/pieces';

const CONFIRMATION_MS = 4000;
/**
 * Names the waiting words. The hook, the later reading and sendAgain must use the same key, or
 * isWanted would compare with other words.
 */
const PLACE = 'quick note';

export function QuickNoteCard() {
  const { text, setText, pending, isSaving, canSave, saved, save } = useQuickNote();
  const { openNoteFromHome } = useCardActions();
  const saveByKey = (event: KeyboardEvent) => {
    // Enter alone stays a line break in the multiline field, and an Enter that confirms an IME
    // candidate must not save either.
    if (event.key !== 'Enter' || !(event.ctrlKey || event.metaKey) || isImeComposing(event)) return;
    event.preventDefault();
    // The key goes round the disabled button, so it relies on save checking canSave itself.
    void save();
  };
  // As an action, because a meta text makes way for the "more" button as soon as the pointer comes to click it.
  const confirmation = saved && (
    <TextButton color="success.main" onClick={() => openNoteFromHome(saved)}>
      已保存 · 打开
    </TextButton>
  );

  return (
    <HomeCard icon={EditIcon} title="快速记录" action={confirmation}>
      <Box {...takeDroppedFiles(pending.add)}>
        <TextField
          fullWidth
          multiline
          size="small"
          minRows={2}
          maxRows={8}
          placeholder="记下一个想法…"
          value={text}
          onChange={(event) => setText(event.target.value)}
          onKeyDown={saveByKey}
          onPaste={takePastedFiles(pending.add)}
          slotProps={{ htmlInput: { 'aria-label': '快速记录' }, input: { sx: { fontSize: '13.5px' } } }}
        />
        <AttachmentChips isWrapped attachments={pending.files} onRemove={pending.remove} />
      </Box>
      <Box
        sx={{ display: 'flex', flexWrap: 'wrap', alignItems: 'center', gap: '4px 8px', marginTop: '10px' }}
      >
        <Box sx={smallSx}>{isMac ? '⌘' : 'Ctrl'} + Enter 保存</Box>
        <Button
          size="small"
          variant="contained"
          disabled={!canSave}
          onClick={save}
          sx={{ marginLeft: 'auto' }}
        >
          {isSaving ? '保存中…' : '保存为笔记'}
        </Button>
      </Box>
    </HomeCard>
  );
}

function useQuickNote() {
  const [text, setText] = useWaitingWords(PLACE);
  const [isSaving, setSaving] = useState(false);
  const [saved, setSaved] = useBriefValue<PageNote>(CONFIRMATION_MS);

  const pending = usePendingFiles('files of the quick note');
  const { files } = pending;

  // Blank text does not count, but a file without words is enough. Files still being stored hold
  // the save back, since the content is built from them.
  const canSave = (text.trim() !== '' || files.length > 0) && !pending.isStoring && !isSaving;
  const save = async () => {
    if (!canSave) return;
    const failure = await send();
    if (!failure) return;
    notifyError(failure);
    // isWanted reads the words at the time of asking and compares them with the text this save
    // began with, so once they have been edited the old text is no longer wanted. The send passed
    // on also keeps the text and files of that render.
    sendAgain(PLACE, { failure, isWanted: () => readWaitingWords(PLACE) === text, send });
  };
  /** Answers why it is not stored. */
  const send = async () => {
    setSaving(true);
    const content = toNoteContent(text, files);
    const answer = await useStore.getState().createNote({ content, selectAfterCreate: false });
    setSaving(false);
    // The fallback matters: an empty message would be falsy, and save would take the failure for a
    // success.
    if (!answer.success) return answer.error || '保存失败';
    // What was typed meanwhile is not in the note, and stays.
    setText((now) => (now.startsWith(text) ? now.slice(text.length) : now));
    // Goes by the ids of the files that were sent, so one added during the save stays for the next
    // note.
    pending.remove(...files.map(({ id }) => id));
    setSaved(answer.data);
    return undefined;
  };
  return { text, setText, pending, isSaving, canSave, saved, save };
}
