/*
 * Shows the path of the file and some facts about it at the foot of the window, and nothing until
 * a file is loaded.
 */
import Box from '@mui/material/Box';
import GlobalStyles from '@mui/material/GlobalStyles';
import Tooltip from '@mui/material/Tooltip';
import { useDeferredValue, useMemo } from 'react';
import { useStore } from 'zustand';
import type { ExternalFileEditing } from './ExternalFileEditing';
import { describeFile } from './labels';

/**
 * Used for the bar itself and for the CSS variable on the root, so the two cannot drift apart.
 */
const HEIGHT = '28px';
/** The floating scrollbar of a wide table stays above it. */
const ROOM_FOR_BAR = <GlobalStyles styles={{ ':root': { '--status-bar-height': HEIGHT } }} />;

export function FileStatusBar({ editing }: { readonly editing: ExternalFileEditing }) {
  const { file, mode, editorText } = useStore(editing.store);
  const text = useDeferredValue(editorText); // counting a long text must not hold up typing
  // While typing, the first render still has the old deferred text and takes the remembered facts;
  // the count runs in the later render, which newer typing can interrupt. With no file this is
  // null, and the bar is left out.
  const facts = useMemo(() => file && describeFile(file, text, mode), [file, text, mode]);
  if (!facts) return null;

  return (
    <Box component="footer" sx={barSx}>
      {ROOM_FOR_BAR}
      <Tooltip title={editing.path} placement="top-start">
        <Box sx={{ minWidth: 0, overflow: 'hidden', textOverflow: 'ellipsis' }}>{editing.path}</Box>
      </Tooltip>
      <Box sx={{ flex: 'none' }}>{facts}</Box>
    </Box>
  );
}

const barSx = {
  flex: 'none',
  display: 'flex',
  alignItems: 'center',
  justifyContent: 'space-between',
  gap: '24px',
  height: HEIGHT,
  padding: '0 16px',
  borderTop: 1,
  borderColor: 'divider',
  fontSize: '11.5px',
  whiteSpace: 'nowrap',
  color: 'text.secondary',
} as const;
