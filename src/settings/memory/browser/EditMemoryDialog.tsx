import Button from '@mui/material/Button';
import Dialog from '@mui/material/Dialog';
import DialogActions from '@mui/material/DialogActions';
import DialogContent from '@mui/material/DialogContent';
import DialogTitle from '@mui/material/DialogTitle';
import TextField from '@mui/material/TextField';
import { useState } from 'react';
import { useCloseOrAsk } from '../../../ui/notify/closeOrAsk';

interface EditMemoryDialogProps {
  readonly content: string;
  /** Answers whether it was stored; until then the text stays in the dialog. */
  readonly onSave: (content: string) => Promise<boolean>;
  readonly onClose: () => void;
}

export function EditMemoryDialog({ content, onSave, onClose }: EditMemoryDialogProps) {
  const [text, setText] = useState(content);
  const save = async () => {
    if (await onSave(text)) onClose();
  };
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
          onChange={(event) => setText(event.target.value)}
          slotProps={{ htmlInput: { 'aria-label': '记忆内容' } }}
        />
      </DialogContent>
      <DialogActions>
        <Button onClick={onClose} sx={{ color: 'text.secondary' }}>
          取消
        </Button>
        <Button variant="contained" disabled={text.trim() === ''} onClick={save}>
          保存
        </Button>
      </DialogActions>
    </Dialog>
  );
}
