/*
 * Shows a searchable list of code languages near the button that opened it, and reports the
 * choice. What is typed narrows the list on each render, while the entry for no language stays on
 * top whatever the filter says. The picker doesn't close itself: onSelect and onClose tell its
 * owner, who has to stop rendering it.
 */
import Box from '@mui/material/Box';
import InputBase from '@mui/material/InputBase';
import Modal from '@mui/material/Modal';
import { alpha, type CSSObject, type Theme } from '@mui/material/styles';
import { useEffect, useEffectEvent, useState } from 'react';
import { accentTextColor } from '../../../theme/accentTextColor';
import { floatingPanelSurfaceSx } from '../../../ui/floatingPanel/floatingPanelSurfaceSx';
import { PANEL_Z_INDEX } from '../../../ui/floatingPanel/panelLayers';
import { MenuRowButton } from '../../../ui/menus/MenuRowButton';
import { thinScrollbarSx } from '../../../ui/styles/scrollbars';
import { keepEvents } from '../../../utils/dom/keepEvents';
import { findLanguages, languageLabel } from './languages';
import { placePicker } from './placePicker';

interface CodeLanguagePickerProps {
  readonly anchorEl: HTMLElement;
  /**
   * Null stands for no language, here as in onSelect.
   */
  readonly currentLang: string | null;
  readonly onSelect: (id: string | null) => void;
  readonly onClose: () => void;
}

export function CodeLanguagePicker({ anchorEl, currentLang, onSelect, onClose }: CodeLanguagePickerProps) {
  const [filter, setFilter] = useState('');
  // Measured once, when the picker opens, so it doesn't jump while the list gets shorter.
  const [place] = useState(() => placePicker(anchorEl.getBoundingClientRect(), window));
  const languages = findLanguages(filter, currentLang);
  // An effect event, so the listener that is added only once still calls the latest onClose.
  const closeOutside = useEffectEvent(({ target }: MouseEvent) => {
    // The button counts as inside. Otherwise pressing it would close the picker, and the click
    // that follows would open it again.
    const isOwn =
      target instanceof Element && (anchorEl.contains(target) || target.closest('[data-code-language-menu]'));
    if (!isOwn) onClose();
  });
  useEffect(() => {
    // The modal lets the pointer through and has no backdrop, so presses outside have to be caught
    // here. Capturing hears of them even where a handler further in stops the event.
    document.addEventListener('mousedown', closeOutside, true);
    return () => document.removeEventListener('mousedown', closeOutside, true);
  }, []);

  // A modal, though the page stays usable: a dialog around the editor lets only another modal have the focus.
  return (
    <Modal
      {...keepEvents}
      open
      hideBackdrop
      disableScrollLock
      disableRestoreFocus
      onClose={onClose}
      sx={{ zIndex: PANEL_Z_INDEX.contextMenu, pointerEvents: 'none' }}
    >
      <Box data-code-language-menu style={place} sx={pickerSx}>
        <InputBase
          autoFocus
          placeholder="搜索语言…"
          value={filter}
          onChange={({ target }) => setFilter(target.value)}
        />
        <div className="language-list">
          {[null, ...languages].map((id) => (
            <MenuRowButton key={id ?? ''} aria-current={id === currentLang} onClick={() => onSelect(id)}>
              {languageLabel(id)}
              {id && id !== languageLabel(id).toLowerCase() && <small>{id}</small>}
            </MenuRowButton>
          ))}
          {languages.length === 0 && <p>无匹配语言</p>}
        </div>
      </Box>
    </Modal>
  );
}

/**
 * Turns pointer events on again for the panel, as the modal around it switches them off. Only the
 * list scrolls, so the search field stays in view.
 */
function pickerSx(theme: Theme): CSSObject {
  const { palette, custom } = theme;
  // The shared surface comes first, so the keys below win over it.
  return {
    ...floatingPanelSurfaceSx(theme),
    position: 'fixed',
    display: 'flex',
    flexDirection: 'column',
    outline: 'none',
    pointerEvents: 'auto',
    '& .MuiInputBase-root': {
      padding: '6px 16px',
      fontSize: '13px',
      borderBottom: `1px solid ${custom.surface.subtleBorder}`,
    },
    '& .language-list': { ...thinScrollbarSx, padding: '6px', overflowY: 'auto' },
    '& button': { display: 'flex', height: '30px' },
    '& button[aria-current="true"]': {
      color: accentTextColor(theme),
      backgroundColor: alpha(palette.primary.main, 0.13),
    },
    '& small': { marginLeft: '8px', fontSize: '11px', color: palette.text.secondary },
    '& p': { margin: '6px 10px', fontSize: '13px', color: palette.text.secondary },
  };
}
