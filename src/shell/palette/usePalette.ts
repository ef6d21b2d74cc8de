/*
 * Keeps the state behind the palette: the query, the matching groups, the selected row and the
 * commands under way. The selection is an index into the rows of all groups laid end to end, so
 * the arrow keys cross from group to group, and new groups send it back to the first row. Keys and
 * pointer both end in the same runner.
 */
import { useEffect, useEffectEvent, useMemo, useRef, useState } from 'react';
import type { ShortcutTable } from '../../../common/types/system/shortcut';
import { useStore } from '../../store/useStore';
import { isImeComposing } from '../../utils/dom/isImeComposing';
import { shortcutManager } from '../../utils/shortcuts/ShortcutManager';
import { BUILT_IN_COMMANDS } from './builtInCommands';
import { findCommands } from './findCommands';
import type { PaletteCommand } from './paletteCommand';
import { listPluginCommands } from './pluginCommands';

/** What the palette lists, which row is chosen, and what the keys do. */
export function usePalette(isOpen: boolean, close: () => void) {
  const [query, setQuery] = useState('');
  const pluginCommands = useStore((state) => state.pluginCommands);
  // The memo is needed for more than speed: groups is compared by identity below, and a new array
  // at each render would make React render without end.
  const groups = useMemo(
    () => findCommands([...BUILT_IN_COMMANDS, ...listPluginCommands(pluginCommands)], query),
    [pluginCommands, query],
  );
  const rows = groups.flatMap(({ commands }) => commands);

  const [index, setIndex] = useState(0);
  const [before, setBefore] = useState({ isOpen, groups });
  // Done while rendering and not in an effect, so the old index is never painted against new rows.
  // Opening clears both query and index; closing only records the change.
  if (before.isOpen !== isOpen || before.groups !== groups) {
    setBefore({ isOpen, groups });
    if (isOpen) setIndex(0);
    if (isOpen && !before.isOpen) setQuery('');
  }
  const selected = rows[index];

  const run = useRunner(isOpen, close);
  // Adding the length keeps the sum from going negative: up from 0 among 12 rows is 11 % 12 = 11.
  // Without rows the remainder is NaN, which becomes 0.
  const move = (by: number) => setIndex((from) => (from + by + rows.length) % rows.length || 0);
  useKeys(isOpen, {
    ArrowDown: () => move(1),
    ArrowUp: () => move(-1),
    Enter: () => selected && run(selected),
    Escape: close,
  });

  const select = (command: PaletteCommand) => setIndex(rows.indexOf(command));
  const shortcuts = useShortcuts(isOpen);
  return { query, setQuery, groups, count: rows.length, selected, select, run, shortcuts };
}

/** A held Enter or a double click runs a command once. */
function useRunner(isOpen: boolean, close: () => void) {
  // A ref and not state, because a second key press may come before the next render. Ids are held
  // singly, so a different command can still start.
  const running = useRef(new Set<string>()).current;
  return async (command: PaletteCommand) => {
    if (!isOpen || running.has(command.id)) return;
    running.add(command.id);
    try {
      await command.run(close);
    } finally {
      // Also reached when the command throws, or it could not be run again.
      running.delete(command.id);
    }
  };
}

/** Heard before anybody else, so that no editor or dialog beneath acts on them as well. */
function useKeys(isOpen: boolean, actions: Readonly<Record<string, () => unknown>>): void {
  // Sees the actions of the latest render, and so the present selection, though the listener is
  // added once per opening.
  const hear = useEffectEvent((event: KeyboardEvent) => {
    const act = actions[event.key];
    if (!act || isImeComposing(event)) return;
    event.preventDefault();
    event.stopPropagation();
    act();
  });
  useEffect(() => {
    if (!isOpen) return;
    // Removal needs the same capture flag, or the listener would stay.
    window.addEventListener('keydown', hear, true);
    return () => window.removeEventListener('keydown', hear, true);
  }, [isOpen]);
}

/** Read anew at each opening: the user may have changed a key since. */
function useShortcuts(isOpen: boolean): ShortcutTable {
  const [shortcuts, setShortcuts] = useState(shortcutManager.shortcuts);
  useEffect(() => {
    if (!isOpen) return;
    // Keeps an answer that arrives after closing from setting the state.
    let isWanted = true;
    void shortcutManager.initialize().then(() => isWanted && setShortcuts(shortcutManager.shortcuts));
    return () => {
      isWanted = false;
    };
  }, [isOpen]);
  return shortcuts;
}
