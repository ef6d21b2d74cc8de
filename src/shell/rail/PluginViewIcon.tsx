import {
  ZezarCalendarIcon,
  ZezarGraphIcon,
  ZezarHomeIcon,
  ZezarNoteIcon,
  ZezarPluginIcon,
  ZezarSettingsIcon,
  ZezarSparkleIcon,
  ZezarTimelineIcon,
  ZezarTodoIcon,
} from '../../icons/appIcons';
import type { AppIcon } from '../../icons/createAppIcon';
import {
  BoardIcon,
  BookIcon,
  ChartIcon,
  CodeIcon,
  ListIcon,
  StarIcon,
  TimerIcon,
} from '../../icons/widgetIcons';

/** Plugins name icons as the interface kit does. */
const ICONS: ReadonlyMap<string, AppIcon> = new Map([
  ['Extension', ZezarPluginIcon],
  ['AutoAwesome', ZezarSparkleIcon],
  ['Home', ZezarHomeIcon],
  ['Description', ZezarNoteIcon],
  ['CheckBox', ZezarTodoIcon],
  ['CalendarMonth', ZezarCalendarIcon],
  ['Timeline', ZezarTimelineIcon],
  ['Settings', ZezarSettingsIcon],
  ['Dashboard', BoardIcon],
  ['MenuBook', BookIcon],
  ['BarChart', ChartIcon],
  ['Code', CodeIcon],
  ['List', ListIcon],
  ['Star', StarIcon],
  ['Timer', TimerIcon],
]);

export function PluginViewIcon({ name }: { readonly name: string | null }) {
  const Icon = ICONS.get(name ?? '') ?? ZezarGraphIcon;
  return <Icon />;
}
