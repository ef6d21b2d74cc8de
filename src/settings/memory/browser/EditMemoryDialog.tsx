/*
 * Edits the text of one memory in a draft of its own and closes only once the caller has stored
 * it. A refusal is shown under the field and leaves the draft as typed.
 */
import Dialog from '@mui/material/Dialog';
import DialogContent from '@mui/material/DialogContent';
import DialogTitle from '@mui/material/DialogTitle';
import TextField from '@mui/material/TextField';
import { useState } from 'react';
import { DialogButtons } from '../../../ui/DialogButtons';
import { useCloseOrAsk } from '../../../ui/notify/closeOrAsk';

interface EditMemoryDialogProps {
  readonly content: string;
  /** Answers why it was not stored, if it wasn't. Then the text stays in the dialog. */
  readonly onSave: (content: string) => Promise<string | undefined>;
  readonly onClose: () => void;
}

export function EditMemoryDialog({ content, onSave, onClose }: EditMemoryDialogProps) {
  // Read on mount only: a later change of `content` does not reach the draft, so the dialog has to
  // be mounted anew for another memory.
  const [text, setText] = useState(content);
  const [failure, setFailure] = useState<string>();
  const save = async () => {
    // The text goes out as typed, outer blanks included. `onSave` has to answer a failure as text
    // and not reject, as nothing here catches.
    const reason = await onSave(text);
    if (reason) setFailure(reason);
    else onClose();
  };
  // Escape and a click beside the dialog come through here, with word of whether the text differs
  // from the stored one. The cancel button calls `onClose` directly.
  const dismiss = useCloseOrAsk({ hasTyped: text !== content, close: onClose });
  return (
    <Dialog open fullWidth maxWidth="sm" onClose={dismiss}>
      <DialogTitle>编辑记忆</DialogTitle>
      <DialogContent>
        <TextField
          autoFocus
          fullWidth
          multiline
          margin="dense"
          minRows={3}
          value={text}
          error={failure !== undefined}
          helperText={failure}
          onChange={(event) => {
            // The reason belonged to the text that was refused, so it goes with the first change.
            setText(event.target.value);
            setFailure(undefined);
          }}
          slotProps={{ htmlInput: { 'aria-label': '记忆内容' } }}
        />
      </DialogContent>
      <DialogButtons onCancel={onClose} disabled={text.trim() === ''} onClick={save}>
        保存
      </DialogButtons>
    </Dialog>
  );
}
