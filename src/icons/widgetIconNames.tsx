/*
 * Turns the text by which a widget names its icon into a component to draw. Two fixed tables do
 * the work: one leads from an emoji to a name, the other from a name to an icon.
 * `resolveWidgetIcon` consults both and falls back to `WidgetIcon`, and `WidgetIconByName` renders
 * its answer.
 */
import type { SvgIconProps } from '@mui/material/SvgIcon';
import {
  ZezarCalendarIcon,
  ZezarGraphIcon,
  ZezarNoteIcon,
  ZezarTagIcon,
  ZezarTimelineIcon,
  ZezarTodoIcon,
} from './appIcons';
import type { AppIcon } from './createAppIcon';
import {
  BoardIcon,
  BookIcon,
  BookmarkIcon,
  CardsIcon,
  ChartIcon,
  CodeIcon,
  DropIcon,
  FitnessIcon,
  HabitIcon,
  HeartIcon,
  HourglassIcon,
  LeafIcon,
  ListIcon,
  MoodIcon,
  StarIcon,
  TargetIcon,
  TimerIcon,
  WalletIcon,
  WidgetIcon,
} from './widgetIcons';

/**
 * Each name in `EMOJI_NAMES` needs its entry here, otherwise its emoji would silently end at
 * `WidgetIcon`.
 */
const ICONS: ReadonlyMap<string, AppIcon> = new Map([
  ['widget', WidgetIcon],
  ['cards', CardsIcon],
  ['board', BoardIcon],
  ['book', BookIcon],
  ['habit', HabitIcon],
  ['hourglass', HourglassIcon],
  ['drop', DropIcon],
  ['chart', ChartIcon],
  ['list', ListIcon],
  ['target', TargetIcon],
  ['timer', TimerIcon],
  ['star', StarIcon],
  ['heart', HeartIcon],
  ['wallet', WalletIcon],
  ['fitness', FitnessIcon],
  ['leaf', LeafIcon],
  ['mood', MoodIcon],
  ['bookmark', BookmarkIcon],
  ['code', CodeIcon],
  ['note', ZezarNoteIcon],
  ['check', ZezarTodoIcon],
  ['calendar', ZezarCalendarIcon],
  ['tag', ZezarTagIcon],
  ['timeline', ZezarTimelineIcon],
  ['graph', ZezarGraphIcon],
]);

/** Two of them are written with the emoji selector U+FE0F, and count only so. */
const EMOJI_NAMES: ReadonlyMap<string, string> = new Map(
  Object.entries({
    cards: ['🃏', '🗂', '🎴'],
    note: ['📝'],
    board: ['📋', '📌'],
    list: ['🗒'],
    book: ['📚', '📖', '📕'],
    target: ['🎯'],
    habit: ['✅', '🔥'],
    star: ['⭐', '🌟'],
    check: ['\u2611\uFE0F'],
    heart: ['\u2764\uFE0F'],
    hourglass: ['⏳', '⌛'],
    wallet: ['💰', '💵'],
    timer: ['⏰', '⏱', '🍅'],
    fitness: ['💪', '🏃'],
    drop: ['💧', '🚰'],
    leaf: ['🌱', '🪴'],
    chart: ['📊', '📈'],
    mood: ['😊', '🙂'],
    bookmark: ['🔖'],
    calendar: ['📅', '🗓'],
    tag: ['🏷'],
  }).flatMap(([name, emojis]) => emojis.map((emoji): [string, string] => [emoji, name])),
);

/** The icon for what a widget names in its manifest: one of our names, or an emoji. */
export function resolveWidgetIcon(icon: string | null | undefined): AppIcon {
  const text = (icon ?? '').trim();
  // The text is tried as it came before U+FE0F is taken out: ⭐ with the selector is found by the
  // second lookup, but ☑ and ❤ are keyed with it and would be lost if it went first.
  const name = EMOJI_NAMES.get(text) ?? EMOJI_NAMES.get(text.replaceAll('\uFE0F', ''));
  // No icon has an empty name, so blank or unknown text misses both lookups.
  return ICONS.get(text) ?? ICONS.get(name ?? '') ?? WidgetIcon;
}

interface WidgetIconByNameProps extends SvgIconProps {
  readonly icon: string | null | undefined;
}

export function WidgetIconByName({ icon, ...props }: WidgetIconByNameProps) {
  // The components come from a table outside of rendering, so the same name gives the same
  // component and React does not mount it anew.
  const Icon = resolveWidgetIcon(icon);
  return <Icon {...props} />;
}
