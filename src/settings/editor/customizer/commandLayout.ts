import { EDITOR_COMMANDS, findCommand } from '../../../editor/toolbar/editorCommands';
import { SEPARATOR } from '../../../editor/toolbar/toolbarOrder';

/** From top to bottom. */
export const ZONES = ['toolbar', 'floating', 'hidden'] as const;

export type Zone = (typeof ZONES)[number];

/** Where the commands are offered. What stands in neither list is hidden. */
export interface CommandLayout {
  /** With its separators, which count as entries. */
  readonly toolbar: readonly string[];
  readonly floating: readonly string[];
}

export interface PlacedCommand {
  readonly id: string;
  readonly zone: Zone;
}

/** The gap before an entry of a zone, counted while the moved command still has its old place. */
export interface Gap {
  readonly zone: Zone;
  readonly index: number;
}

export function entriesOf(layout: CommandLayout, zone: Zone): readonly string[] {
  if (zone !== 'hidden') return layout[zone];
  const offered = new Set([...layout.toolbar, ...layout.floating]);
  return Object.keys(EDITOR_COMMANDS).filter((id) => !offered.has(id));
}

export function moveCommand(
  layout: CommandLayout,
  { id, zone: from }: PlacedCommand,
  to: Gap,
): CommandLayout {
  const rearrange = (zone: keyof CommandLayout) => {
    const staying = (ids: readonly string[]) => ids.filter((other) => zone !== from || other !== id);
    const ids = layout[zone];
    if (zone !== to.zone) return staying(ids);
    return [...staying(ids.slice(0, to.index)), id, ...staying(ids.slice(to.index))];
  };
  return { toolbar: compactToolbarSeparators(rearrange('toolbar')), floating: rearrange('floating') };
}

/** No separator stands first, last or beside another. */
export function compactToolbarSeparators(ids: readonly string[]): readonly string[] {
  const compact = ids.filter((id, index) => id !== SEPARATOR || (index > 0 && ids[index - 1] !== SEPARATOR));
  return compact.at(-1) === SEPARATOR ? compact.slice(0, -1) : compact;
}

/** Where an arrow key takes a command: sideways within its zone, up and down to the end of the next one. */
export function gapForKey(layout: CommandLayout, { id, zone }: PlacedCommand, key: string): Gap | undefined {
  if (key === 'ArrowUp' || key === 'ArrowDown') {
    const next = ZONES[ZONES.indexOf(zone) + (key === 'ArrowUp' ? -1 : 1)];
    return next && { zone: next, index: entriesOf(layout, next).length };
  }
  if (zone === 'hidden') return undefined;
  const index = layout[zone].indexOf(id);
  if (key === 'ArrowLeft' && index > 0) return { zone, index: index - 1 };
  if (key === 'ArrowRight' && index < layout[zone].length - 1) return { zone, index: index + 2 };
  return undefined;
}

export function hasCommand(ids: readonly string[]): boolean {
  return ids.some(findCommand);
}
