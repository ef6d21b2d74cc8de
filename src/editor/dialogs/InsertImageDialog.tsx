import Alert from '@mui/material/Alert';
import Button from '@mui/material/Button';
import CircularProgress from '@mui/material/CircularProgress';
import Dialog from '@mui/material/Dialog';
import DialogActions from '@mui/material/DialogActions';
import DialogContent from '@mui/material/DialogContent';
import DialogTitle from '@mui/material/DialogTitle';
import List from '@mui/material/List';
import ListItemButton from '@mui/material/ListItemButton';
import ListItemText from '@mui/material/ListItemText';
import { useState } from 'react';
import { flushSync } from 'react-dom';
import { errorMessage } from '../../../common/errorMessage';
import type { PickedImage } from '../../../common/types/notes/attachment';
import { imageAPI } from '../../api/images/imageAPI';
import { PictureIcon } from '../../icons/commandIcons';
import type { AppIcon } from '../../icons/createAppIcon';
import { CopyIcon } from '../../icons/listIcons';
import { imageMarkdown } from '../../markdown/paste/imageMarkdown';
import { keepEvents } from '../../utils/dom/keepEvents';

/** Takes a text, and what a toolbar puts behind it and in its place: nothing here. */
export type InsertImage = (markdown: string, suffix: string, placeholder: string) => void;

interface InsertImageDialogProps {
  readonly open: boolean;
  readonly onClose: () => void;
  readonly onImageInsert: InsertImage;
}

interface Choice {
  readonly icon: AppIcon;
  readonly label: string;
  readonly hint: string;
  /** In the place of the hint while it runs. */
  readonly request?: string;
  readonly failure: string;
  readonly pick: () => Promise<PickedImage>;
}

const CHOICES: readonly Choice[] = [
  {
    icon: PictureIcon,
    label: '从文件选择',
    hint: '选择本地图片文件',
    failure: '选择图片失败',
    pick: imageAPI.selectFile,
  },
  {
    icon: CopyIcon,
    label: '从剪贴板粘贴',
    hint: '粘贴剪贴板中的图片',
    request: '请按 ⌘/Ctrl + V', // A page may read the clipboard only while the user pastes.
    failure: '从剪贴板粘贴图片失败',
    pick: imageAPI.saveFromClipboard,
  },
];

/** Stores an image from a file or from the clipboard and hands over the Markdown that shows it. */
export function InsertImageDialog({ open, onClose, onImageInsert }: InsertImageDialogProps) {
  const [running, setRunning] = useState<Choice | null>(null);
  const isBusy = running !== null;
  const [error, setError] = useState('');

  const close = () => {
    setError('');
    onClose();
  };
  const choose = async (choice: Choice) => {
    setRunning(choice);
    setError('');
    try {
      const { imagePath, fileName } = await choice.pick();
      // At once, because an open dialog holds the focus, which the text needs to take the image.
      flushSync(close);
      onImageInsert(imageMarkdown(fileName, imagePath), '', '');
    } catch (cause) {
      setError(errorMessage(cause) || choice.failure);
    } finally {
      setRunning(null);
    }
  };

  return (
    <Dialog {...keepEvents} open={open} onClose={isBusy ? undefined : close} maxWidth="xs" fullWidth>
      <DialogTitle sx={{ fontSize: '16px', fontWeight: 700 }}>插入图片</DialogTitle>
      <DialogContent>
        {error && <Alert severity="error">{error}</Alert>}
        <List disablePadding sx={{ margin: '0 -24px' /* the icons stand below the title */ }}>
          {CHOICES.map((choice) => (
            <ListItemButton key={choice.label} disabled={isBusy} onClick={() => choose(choice)}>
              <choice.icon color="primary" sx={{ marginRight: '14px' }} />
              <ListItemText
                primary={choice.label}
                secondary={(choice === running && choice.request) || choice.hint}
              />
              {isBusy && <CircularProgress size={16} />}
            </ListItemButton>
          ))}
        </List>
      </DialogContent>
      <DialogActions>
        <Button disabled={isBusy} onClick={close} sx={{ color: 'text.secondary' }}>
          取消
        </Button>
      </DialogActions>
    </Dialog>
  );
}
