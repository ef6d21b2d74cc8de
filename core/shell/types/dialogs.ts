import type {
  MessageBoxAnswer,
  MessageBoxOptions,
  OpenDialogAnswer,
  OpenDialogOptions,
  SaveDialogAnswer,
  SaveDialogOptions,
} from '../../../common/types/system/dialog';
import type { DesktopWindow } from './windows';

export type * from '../../../common/types/system/dialog';

/** The system's own dialogs. Each keeps a window waiting: the given one, otherwise the one with the focus. */
export interface Dialogs {
  showOpenDialog(options: OpenDialogOptions, window?: DesktopWindow): Promise<OpenDialogAnswer>;
  showSaveDialog(options: SaveDialogOptions, window?: DesktopWindow): Promise<SaveDialogAnswer>;
  showMessageBox(options: MessageBoxOptions, window?: DesktopWindow): Promise<MessageBoxAnswer>;
  showErrorBox(title: string, content: string): Promise<void>;
}
