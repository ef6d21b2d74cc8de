import {
  ZezarCalendarIcon,
  ZezarHomeIcon,
  ZezarNoteIcon,
  ZezarPluginIcon,
  ZezarSettingsIcon,
  ZezarSparkleIcon,
  ZezarTimelineIcon,
  ZezarTodoIcon,
  ZezarWhiteboardIcon,
} from './appIcons';
import {
  ChevronDownIcon,
  ChevronLeftIcon,
  ChevronRightIcon,
  CloseIcon,
  MinusIcon,
  PlusIcon,
} from './controlIcons';
import type { AppIcon } from './createAppIcon';
import { CopyIcon, EditIcon, MoreIcon, SearchIcon } from './listIcons';
import { BoardIcon, BookIcon, ChartIcon, CodeIcon, ListIcon, StarIcon, TimerIcon } from './widgetIcons';

/** The icons that plugins can name and draw. They are named as the interface kit names its own. */
export const PLUGIN_ICONS: Readonly<Record<string, AppIcon>> = {
  Add: PlusIcon,
  Article: ZezarNoteIcon,
  AutoAwesome: ZezarSparkleIcon,
  BarChart: ChartIcon,
  Brush: ZezarWhiteboardIcon,
  CalendarMonth: ZezarCalendarIcon,
  CalendarToday: ZezarCalendarIcon,
  CheckBox: ZezarTodoIcon,
  ChevronLeft: ChevronLeftIcon,
  ChevronRight: ChevronRightIcon,
  Close: CloseIcon,
  Code: CodeIcon,
  ContentCopy: CopyIcon,
  Dashboard: BoardIcon,
  Description: ZezarNoteIcon,
  Edit: EditIcon,
  ExpandMore: ChevronDownIcon,
  Extension: ZezarPluginIcon,
  ExtensionRounded: ZezarPluginIcon,
  Home: ZezarHomeIcon,
  List: ListIcon,
  MenuBook: BookIcon,
  MoreHoriz: MoreIcon,
  Remove: MinusIcon,
  Search: SearchIcon,
  Settings: ZezarSettingsIcon,
  Star: StarIcon,
  Timeline: ZezarTimelineIcon,
  Timer: TimerIcon,
};
