/*
 * Draws the bar with the lock, the main tools and a button that opens the menu of the others. The
 * active tool and its lock aren't kept here but read from the drawing component, so a change that
 * comes from elsewhere shows as well. Clicks go to the component through the api, and the buttons
 * follow once it reports the change. Only the anchor of the menu is state of the bar itself.
 */
import Box from '@mui/material/Box';
import Divider from '@mui/material/Divider';
import { useCallback, useState, useSyncExternalStore } from 'react';
import { themedGlassSx } from '../../theme/glass';
import type { DrawingApi } from '../scene/componentScene';
import { type InsertionHandlers, MoreToolsMenu } from './MoreToolsMenu';
import { ToolButton } from './ToolButton';
import { LockedIcon, MoreToolsIcon, UnlockedIcon } from './toolIcons';
import { EXTRA_TOOLS, MAIN_TOOLS, type Tool } from './tools';

/** Stands in the place of the drawing component's own tools. */
export function WhiteboardToolbar({ api, ...insertions }: InsertionHandlers & { readonly api: DrawingApi }) {
  // Stays the same function for as long as the api does; a new one on each render would make
  // useSyncExternalStore subscribe again each time.
  const subscribe = useCallback((onChange: () => void) => api.onChange(onChange), [api]);
  // This and the lock are read as single values, not as the activeTool object around them. React
  // compares snapshots by Object.is, so changes such as scrolling cause no render here while both
  // values stay equal.
  const activeTool = useSyncExternalStore(subscribe, () => api.getAppState().activeTool.type);
  const locked = useSyncExternalStore(subscribe, () => api.getAppState().activeTool.locked);
  const [menuAnchor, setMenuAnchor] = useState<HTMLElement | null>(null);

  const choose = ({ type }: Tool) =>
    api.setActiveTool(type === 'image' ? { type, insertOnCanvasDirectly: false } : { type });
  // Locking sets one flag and keeps the chosen tool, while unlocking goes back to the selection
  // tool. Whoever unlocks a rectangle thus ends with the selection, not with an unlocked
  // rectangle.
  const toggleLock = () => {
    // Choosing the picture tool again would open its file dialog.
    if (!locked)
      api.updateScene({ appState: { activeTool: { ...api.getAppState().activeTool, locked: true } } });
    else api.setActiveTool({ type: 'selection', locked: false });
  };
  // Names what the next press will do; the present state is told by the icon and aria-pressed.
  const lockLabel = locked ? '关闭连续绘制' : '开启连续绘制';

  return (
    <Box role="toolbar" aria-label="白板绘图工具" data-board-toolbar sx={barSx}>
      <ToolButton
        label={lockLabel}
        tooltip={`${lockLabel} · Q`}
        icon={locked ? LockedIcon : UnlockedIcon}
        aria-pressed={locked}
        onClick={toggleLock}
      />
      <Divider orientation="vertical" sx={dividerSx} />
      {MAIN_TOOLS.map((tool) => (
        <ToolButton
          key={tool.type}
          label={tool.label}
          tooltip={`${tool.label} · ${tool.shortcut}`}
          icon={tool.icon}
          aria-pressed={tool.type === activeTool}
          onClick={() => choose(tool)}
        />
      ))}
      <Divider orientation="vertical" sx={dividerSx} />
      <ToolButton
        label="更多工具与成图"
        icon={MoreToolsIcon}
        aria-haspopup="menu"
        aria-pressed={menuAnchor !== null || EXTRA_TOOLS.some(({ type }) => type === activeTool)}
        onClick={({ currentTarget }) => setMenuAnchor(currentTarget)}
      />
      <MoreToolsMenu
        {...insertions}
        anchor={menuAnchor}
        activeTool={activeTool}
        onTool={choose}
        onClose={() => setMenuAnchor(null)}
      />
    </Box>
  );
}

/**
 * The width is bounded by the container, not the window: at 400px and without a corner, 400 - 32 -
 * 0 = 368px remain. Tools that don't fit are reached by scrolling sideways, which is why the bar
 * has a thin scrollbar of its own.
 */
const barSx = {
  ...themedGlassSx('popover', { radius: 14 }),
  height: 48,
  maxWidth: 'calc(100cqw - 32px - var(--board-corner, 0px))',
  display: 'flex',
  alignItems: 'center',
  gap: '2px',
  paddingX: '5px',
  overflowX: 'auto',
  overflowY: 'hidden',
  scrollbarWidth: 'auto',
  scrollbarColor: 'auto',
  '&&::-webkit-scrollbar': { height: 4 },
  '&&::-webkit-scrollbar-track': { marginX: '12px' },
  '&&::-webkit-scrollbar-thumb': { backgroundColor: 'action.disabled' },
  pointerEvents: 'auto',
} as const;

const dividerSx = { height: 20, marginX: '3px' };
