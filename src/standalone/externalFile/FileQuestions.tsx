/*
 * Puts two questions to the user, each opened by its own flag in the editing store. The conflict
 * flag is raised when a write finds the file changed, the closing flag when the window is asked to
 * close over unsaved edits. The answers go to methods of the editing object, which lower both
 * flags themselves where the window is to stay open.
 */
import Button from '@mui/material/Button';
import Dialog from '@mui/material/Dialog';
import DialogActions from '@mui/material/DialogActions';
import DialogContent from '@mui/material/DialogContent';
import DialogTitle from '@mui/material/DialogTitle';
import type { ReactNode } from 'react';
import { useStore } from 'zustand';
import type { ExternalFileEditing } from './ExternalFileEditing';
import { displayName } from './labels';

/** What shall become of the edits: when another program has changed the file, and when the window is to close. */
export function FileQuestions({ editing }: { readonly editing: ExternalFileEditing }) {
  const name = useStore(editing.store, ({ file }) => displayName(editing.path, file));
  const hasConflict = useStore(editing.store, (state) => state.hasConflict);
  const isClosing = useStore(editing.store, (state) => state.isClosePromptOpen);
  // Blocks both saving and discarding in the closing question while a write runs; 取消 stays usable.
  const isSaving = useStore(editing.store, (state) => state.isSaving);
  // Serves 取消 and the dialogs' own ways of closing alike. It lowers both flags and leaves the
  // edits as they are.
  const dismiss = () => editing.dismissQuestions();
  const cancelButton = (
    <Button onClick={dismiss} sx={{ color: 'text.secondary' }}>
      取消
    </Button>
  );

  // One question can lead to the other: 保存 in the closing question lowers its flag and saves, and
  // if that meets a conflict, the window stays and the conflict question opens. 覆盖 forces the
  // first write only, so edits typed meanwhile can bring the conflict question back.
  return (
    <>
      <Question
        open={hasConflict}
        onClose={dismiss}
        title="文件已在外部被修改"
        text={`打开之后，「${name}」被其他程序改过了。覆盖会丢掉那些改动；重新载入会丢掉你在这里的修改。`}
      >
        {cancelButton}
        <Button onClick={() => void editing.revert()}>重新载入</Button>
        <Button variant="contained" disableElevation onClick={() => void editing.overwrite()}>
          覆盖
        </Button>
      </Question>
      <Question
        open={isClosing}
        onClose={dismiss}
        title={`保存对「${name}」的修改吗？`}
        text="不保存的话，修改会丢失。"
      >
        <Button
          color="error"
          disabled={isSaving}
          onClick={() => void editing.discardAndClose()}
          sx={{ marginRight: 'auto' }}
        >
          不保存
        </Button>
        {cancelButton}
        <Button
          variant="contained"
          disableElevation
          disabled={isSaving}
          onClick={() => void editing.saveAndClose()}
        >
          保存
        </Button>
      </Question>
    </>
  );
}

interface QuestionProps {
  readonly open: boolean;
  readonly title: string;
  readonly text: string;
  readonly onClose: () => void;
  /** The buttons. */
  readonly children: ReactNode;
}

function Question({ open, title, text, onClose, children }: QuestionProps) {
  return (
    <Dialog open={open} onClose={onClose} maxWidth="xs" fullWidth sx={{ overflowWrap: 'anywhere' }}>
      <DialogTitle sx={{ fontSize: '16px', fontWeight: 700 }}>{title}</DialogTitle>
      <DialogContent sx={{ fontSize: '14px' }}>{text}</DialogContent>
      <DialogActions>{children}</DialogActions>
    </Dialog>
  );
}
