import Dialog from '@mui/material/Dialog';
import DialogContent from '@mui/material/DialogContent';
import DialogTitle from '@mui/material/DialogTitle';
import { CloseIcon } from '../../icons/controlIcons';
import { CompactIconButton } from '../../ui/CompactIconButton';
import { TodoListContent } from '../embed/TodoListContent';

interface TodoListDialogProps {
  /** The scope of the list. */
  readonly reference: string;
  /**
   * Called for Escape, a click beside the dialog and the close button alike.
   */
  readonly onClose: () => void;
}

/** What a link to a list of todos leads to. */
export function TodoListDialog({ reference, onClose }: TodoListDialogProps) {
  return (
    <Dialog open fullWidth maxWidth="sm" onClose={onClose}>
      <DialogTitle sx={{ display: 'flex', alignItems: 'center', justifyContent: 'space-between' }}>
        待办清单
        <CompactIconButton aria-label="关闭待办清单" onClick={onClose}>
          <CloseIcon />
        </CompactIconButton>
      </DialogTitle>
      <DialogContent>
        <TodoListContent reference={reference} />
      </DialogContent>
    </Dialog>
  );
}
