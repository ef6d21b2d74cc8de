/*
 * Draws the list of note titles next to the caret while a wiki link is typed. The query and the
 * titles give the entries, their number and the caret's rectangle give the place, and a click or a
 * key hands the chosen title to onSelect. The place is worked out anew in each render, so a change
 * of the window or a new context menu only has to cause a render. Pressing the mouse in the list
 * leaves the focus in the editor, where typing goes on.
 */
import Box from '@mui/material/Box';
import Portal from '@mui/material/Portal';
import { alpha, type CSSObject, type Theme } from '@mui/material/styles';
import { useEffect, useMemo, useReducer } from 'react';
import { ZezarNoteIcon } from '../../icons/appIcons';
import { PlusIcon } from '../../icons/controlIcons';
import { accentTextColor } from '../../theme/accentTextColor';
import { floatingPanelSurfaceSx } from '../../ui/floatingPanel/floatingPanelSurfaceSx';
import { PANEL_Z_INDEX } from '../../ui/floatingPanel/panelLayers';
import { MenuRowButton } from '../../ui/menus/MenuRowButton';
import { revealRow } from '../menus/revealRow';
import { useRowKeys } from '../menus/useRowKeys';
import { placeSuggestions, SUGGESTION_MENU, suggestionRoom } from './placeSuggestions';
import { suggestionEntries } from './suggestionEntries';
import type { OpenSuggestion, SuggestionState } from './wikiLinkSuggestion';

interface MenuProps<State> {
  readonly state: State;
  readonly allTitles: readonly string[];
  readonly onSelect: (title: string) => void;
  readonly onClose: () => void;
}

/** Offers the titles of notes while a wiki link is typed. */
export function WikiLinkSuggestionMenu({ state, ...props }: MenuProps<SuggestionState>) {
  // Closing unmounts OpenMenu, which removes its listeners and forgets the active row.
  return state.open && <OpenMenu state={state} {...props} />;
}

function OpenMenu({ state, allTitles, onSelect, onClose }: MenuProps<OpenSuggestion>) {
  // A redraw that is only about room keeps the same entries, as neither the query nor the titles
  // have changed.
  const entries = useMemo(() => suggestionEntries(state.query, allTitles), [state.query, allTitles]);
  // Keys and mouse share one active row: moving the pointer over another row activates it, and the
  // keys go on from there.
  const [active, activate] = useRowKeys(state.query, entries, {
    onSelect: ({ title }) => onSelect(title),
    onClose,
  });
  useRoomChanges();
  // Read from the page during the render, as the context menu belongs to other components. In a
  // window 1000 wide, a menu that ends at 400 and would be covered moves the list to 408, since
  // 408 is not beyond the last possible left edge, 1000 - 320 - 8 = 672.
  const avoid = document.querySelector('[data-editor-context-menu]')?.getBoundingClientRect();

  return (
    <Portal container={document.fullscreenElement}>
      <Box
        role="listbox"
        data-wiki-suggestion-popup
        style={{
          ...placeSuggestions(state.clientRect, entries.length, avoid, window),
          maxHeight: suggestionRoom(state.clientRect, window),
        }}
        sx={menuSx}
        onMouseDown={(event) => event.preventDefault()}
      >
        {entries.map(({ title, isCreate }, index) => (
          <MenuRowButton
            key={title}
            ref={index === active ? revealRow : undefined}
            role="option"
            tabIndex={-1}
            aria-selected={index === active}
            className={isCreate && 'is-create'}
            startIcon={isCreate ? <PlusIcon /> : <ZezarNoteIcon />}
            onMouseMove={() => index !== active && activate(index)}
            onClick={() => onSelect(title)}
          >
            {isCreate ? `新建笔记 “${title}”` : title}
          </MenuRowButton>
        ))}
        {entries.length === 0 && <div className="is-empty">没有匹配的笔记</div>}
      </Box>
    </Portal>
  );
}

/** Draws anew a frame after the window has changed its size, or a context menu may have opened. */
function useRoomChanges(): void {
  // The count is never read. It only has to differ each time, or React would skip the render.
  const [, redraw] = useReducer((count: number) => count + 1, 0);
  useEffect(() => {
    const listening = new AbortController();
    // The capture phase comes before the handler that opens a menu, and reaches the document even
    // if that handler stops the event. At that moment the menu isn't in the page yet, hence the
    // wait for a frame.
    const request = () => requestAnimationFrame(redraw);
    document.addEventListener('contextmenu', request, { capture: true, signal: listening.signal });
    window.addEventListener('resize', request, { signal: listening.signal });
    return () => listening.abort();
  }, []);
}

/**
 * The placement calculates the height from these same numbers and doesn't measure it, so rows must
 * keep exactly this height: three entries take 3 * 36 + 2 * 6 = 120 px. The notice for an empty
 * list is one row high for the same reason.
 */
function menuSx(theme: Theme): CSSObject {
  const { width, rowHeight, padding } = SUGGESTION_MENU;
  return {
    ...floatingPanelSurfaceSx(theme),
    position: 'fixed',
    zIndex: PANEL_Z_INDEX.selectionPanel,
    width,
    maxWidth: 'calc(100vw - 16px)',
    padding: `${padding}px`,
    overflowY: 'auto',
    '& [role="option"]': {
      display: 'flex',
      height: rowHeight,
      backgroundColor: 'transparent',
      transition: 'none',
    },
    '& [role="option"][aria-selected="true"]': { backgroundColor: alpha(theme.palette.primary.main, 0.13) },
    '& .is-create': { color: accentTextColor(theme) },
    '& .is-empty': {
      padding: '0 10px',
      fontSize: '13px',
      lineHeight: `${rowHeight}px`,
      color: theme.palette.text.secondary,
    },
  };
}
