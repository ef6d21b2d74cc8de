/*
 * Lays out the palette in a floating panel: a header with the number of matches, the search field,
 * the list and a line of key hints. The query, the selection and the running of commands live in
 * usePalette, whose result is split here between field and list. The owner decides whether the
 * palette is open; the close button, a click outside, Escape and a move of the focus elsewhere
 * merely call onClose.
 */
import Box from '@mui/material/Box';
import Chip from '@mui/material/Chip';
import Typography from '@mui/material/Typography';
import { type RefObject, useEffect, useEffectEvent, useRef } from 'react';
import { CloseIcon } from '../../icons/controlIcons';
import { SearchIcon } from '../../icons/listIcons';
import { CompactIconButton } from '../../ui/CompactIconButton';
import { FloatingPanel } from '../../ui/floatingPanel/FloatingPanel';
import { useFullScreenElement } from '../../utils/dom/useFullScreenElement';
import { CommandField } from './CommandField';
import { CommandList } from './CommandList';
import { usePalette } from './usePalette';

interface CommandPaletteProps {
  readonly open: boolean;
  readonly onClose: () => void;
}

/** Finds and runs the commands of the program and of its plugins. */
export function CommandPalette({ open, onClose }: CommandPaletteProps) {
  // What remains in list is what CommandList takes as props, so a new value returned by usePalette
  // has to be picked out here unless the list wants it.
  const { query, setQuery, count, ...list } = usePalette(open, onClose);
  // One ref serves three users: the input fills it, the panel gets it for its keyboard handling,
  // and useMakeWay finds the palette's own dialog from it.
  const field = useRef<HTMLInputElement>(null);
  useMakeWay(open, field, onClose);
  return (
    <FloatingPanel
      open={open}
      layer="selectionPanel"
      ariaLabel="命令面板"
      width="min(720px, 100vw - 32px)"
      maxHeight="min(640px, 100vh - 120px)"
      portalContainer={useFullScreenElement()}
      pointerPassthrough={false}
      keyboard={{ name: 'commandPalette', field }}
      onClickAway={onClose}
      sx={panelSx}
    >
      <Box sx={headerSx}>
        <SearchIcon fontSize="small" color="primary" />
        <Typography sx={{ fontSize: '14px', fontWeight: 600 }}>命令面板</Typography>
        <Chip size="small" label={query.trim() ? '搜索结果' : '全部命令'} />
        <Chip size="small" variant="outlined" label={`${count} 个命令`} sx={{ marginLeft: 'auto' }} />
        <CompactIconButton title="关闭命令面板" onClick={onClose}>
          <CloseIcon />
        </CompactIconButton>
      </Box>
      <CommandField ref={field} query={query} onChange={setQuery} selected={list.selected} />
      <CommandList {...list} />
      <Box sx={footerSx}>
        <span>↑↓ 导航 · Enter 执行 · Esc 关闭</span>
        <span>支持内置与插件命令</span>
      </Box>
    </FloatingPanel>
  );
}

const DIALOG = '[role="dialog"]';
/** What a key opens while the palette is open. */
const TYPED_IN = `[data-early-words], ${DIALOG}`;

/** The palette closes when the user is to type elsewhere: it would take their Enter. */
function useMakeWay(isOpen: boolean, field: RefObject<HTMLElement | null>, onClose: () => void): void {
  // Calls the latest onClose, so the listener need not be replaced when the owner passes a new
  // function.
  const close = useEffectEvent(onClose);
  useEffect(() => {
    if (!isOpen) return;
    // Unlike focus, focusin bubbles, so one listener on the document hears of the whole page.
    const hear = ({ target }: FocusEvent) => {
      // The palette sits in a dialog too and would match the selector itself, so a target inside
      // it is let through. Without that test, focusing its own field would close it.
      const palette = field.current?.closest(DIALOG);
      if (target instanceof Element && target.closest(TYPED_IN) && !palette?.contains(target)) close();
    };
    document.addEventListener('focusin', hear);
    return () => document.removeEventListener('focusin', hear);
  }, [isOpen, field]);
}

/**
 * Zero insets with automatic margins centre the panel, which has a width of its own.
 */
const panelSx = {
  top: '84px',
  insetInline: 0,
  marginInline: 'auto',
  display: 'flex',
  flexDirection: 'column',
} as const;

const headerSx = {
  display: 'flex',
  alignItems: 'center',
  gap: '8px',
  padding: '12px 12px 10px 16px',
} as const;

const footerSx = {
  display: 'flex',
  justifyContent: 'space-between',
  gap: '12px',
  padding: '8px 16px',
  borderTop: 1,
  borderColor: 'divider',
  fontSize: '12px',
  color: 'text.secondary',
} as const;
