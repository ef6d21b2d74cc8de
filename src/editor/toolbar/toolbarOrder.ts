/*
 * Decides which entries the toolbar shows and how many of them a bar can hold. The count adds up
 * fixed widths instead of measuring buttons, so these constants must agree with the styles of the
 * bar.
 */
import type { EditorCommandId } from './editorCommands';

export const SEPARATOR = '|';

export const DEFAULT_TOOLBAR_ORDER = [
  'heading',
  SEPARATOR,
  'bold',
  'italic',
  'highlight',
  'strike',
  'inlineCode',
  SEPARATOR,
  'bulletList',
  'orderedList',
  'taskList',
  'quote',
  SEPARATOR,
  'link',
  'wikiLink',
  'image',
  'audio',
  'embedWhiteboard',
  'embedWidget',
  SEPARATOR,
  'table',
  'codeBlock',
  'inlineMath',
  'blockMath',
  'divider',
  SEPARATOR,
  'colorText',
  'callout',
  'clearFormat',
  'blockSelect',
] as const satisfies readonly (EditorCommandId | typeof SEPARATOR)[];

/** What the toolbar shows, from the order that the user has chosen, if any. */
export function arrangeToolbar(
  chosen: readonly string[] | null,
  isOffered: (id: string) => boolean,
): readonly string[] {
  const shown: string[] = [];
  for (const id of chosen ?? DEFAULT_TOOLBAR_ORDER) {
    // A line needs a tool before it and no line directly before it, so a group whose tools are all
    // left out leaves no double line.
    const isNew = id === SEPARATOR ? shown.length > 0 && shown.at(-1) !== id : !shown.includes(id);
    if (isNew && (id === SEPARATOR || isOffered(id))) shown.push(id);
  }
  if (shown.at(-1) === SEPARATOR) shown.pop();
  return shown;
}

/** Pixels of the toolbar. */
export const TOOL_WIDTH = 36;
const SEPARATOR_WIDTH = 9;
export const SIDE_SPACING = 8;
const VIEW_SWITCH_WIDTH = 130;

/** How many entries there is room for beside the button that opens the others. */
export function countFitting(entries: readonly string[], barWidth: number, hasViewSwitch: boolean): number {
  const room = barWidth - 2 * SIDE_SPACING - (hasViewSwitch ? VIEW_SWITCH_WIDTH : 0);
  let used = 0;
  const firstHidden = entries.findIndex((id, index) => {
    used += id === SEPARATOR ? SEPARATOR_WIDTH : TOOL_WIDTH;
    const isLast = index === entries.length - 1;
    // Each entry but the last must leave room for the menu button. With bold, a line and link, a
    // room of 81 holds 36 + 36, then 45 + 36, then 81, so all three fit; a room of 80 fails at the
    // line and gives 1.
    return used + (isLast ? 0 : TOOL_WIDTH) > room;
  });
  return firstHidden === -1 ? entries.length : firstHidden;
}
