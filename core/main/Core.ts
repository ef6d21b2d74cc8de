import type { ExternalFileService } from '../services/externalFiles/ExternalFileService';
import type { LongWork } from '../services/longWork/LongWork';
import type { ServiceTable } from '../services/serviceTable';
import type { WindowManager } from '../services/windows/WindowManager';
import type { Shell, Tray } from '../shell';
import type { MainWindow } from './desktop/mainWindow';

/** What the parts of the start share. */
export interface Core {
  readonly shell: Shell;
  readonly isDev: boolean;
  readonly services: ServiceTable;
  readonly mainWindow: MainWindow;
  readonly externalFileService: ExternalFileService;
  readonly longWork: LongWork;
  /** There once the services are wired. */
  windowManager?: WindowManager;
  tray?: Tray;
  /** There once the assistant runs. Ends its tasks and turns, and saves what they had. */
  stopAssistant?: () => Promise<void>;
  /** There once windows can open. Waits for what is done with the notes of those that have closed. */
  finishEmptyNotes?: () => Promise<unknown>;
}
