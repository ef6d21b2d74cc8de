/*
 * Builds the part of the settings where commands are assigned to the editor's menus. The panel
 * mode and the context menu are chosen with chips, while toolbar, floating panel and hidden
 * commands are arranged by dragging or with arrow keys. All of it reads from the store and writes
 * through `menuSettings`, which changes the store first, so the controls show the new state
 * without one of their own. A list that is null in the store stands for the built-in one and is
 * replaced by it on reading.
 */
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import Divider from '@mui/material/Divider';
import Typography from '@mui/material/Typography';
import { useMemo } from 'react';
import { AI_TOOLBAR_ITEMS } from '../../../editor/toolbar/editorCommands';
import { DEFAULT_TOOLBAR_ORDER } from '../../../editor/toolbar/toolbarOrder';
import { MoreIcon } from '../../../icons/listIcons';
import {
  CONTEXT_MENU_ITEM_LABELS,
  DEFAULT_CONTEXT_MENU_ITEMS,
} from '../../../richtext/menus/context/contextMenuConfig';
import { useStore } from '../../../store/useStore';
import { sectionCaptionSx } from '../../../ui/styles/settings';
import { SettingRow } from '../../shared/SettingRow';
import { SettingsCard } from '../../shared/SettingsCard';
import { ChoiceChips } from './ChoiceChips';
import { DragGhost } from './CommandTile';
import { CommandZone } from './CommandZone';
import { entriesOf, ZONES } from './commandLayout';
import { resetMenus, saveMenuSettings, toggleContextMenuItem } from './menuSettings';
import { useCommandMoves } from './useCommandMoves';
import { ZoneHeading } from './ZoneHeading';

/**
 * `chosen` gets a single mode, which makes these chips a choice of one; pressing the lit chip
 * saves the same mode again.
 */
const PANEL_MODES = [
  { value: 'selection', label: '右键选中文本' },
  { value: 'always', label: '始终显示' },
  { value: 'disabled', label: '禁用' },
] as const;

/**
 * The label table decides which items can be switched and in what order their chips stand.
 */
const CONTEXT_MENU_OPTIONS = Object.entries(CONTEXT_MENU_ITEM_LABELS).map(([value, label]) => ({
  value,
  label,
}));

/** Decides where the editor offers each command: in the toolbar, beside a selection, in the context menu. */
export function EditorMenuCustomizer() {
  const panelMode = useStore((state) => state.aiPanelMode);
  // The fallback is applied inside the selector and is a shared constant, so the selector returns
  // the same array as long as nothing changes.
  const contextMenuItems = useStore((state) => state.contextMenuItems ?? DEFAULT_CONTEXT_MENU_ITEMS);
  return (
    <div>
      <Divider sx={{ marginTop: '16px' }} />
      <SettingRow
        primary="浮动面板"
        action={
          <ChoiceChips
            label="浮动面板"
            options={PANEL_MODES}
            chosen={[panelMode]}
            onPress={(aiPanelMode) => saveMenuSettings({ aiPanelMode })}
          />
        }
      />
      <SettingRow
        primary="工具栏与浮动面板"
        secondary="拖拽按钮在三个区域间移动 · 工具栏内可拖拽排序"
        action={
          <Button size="small" onClick={resetMenus}>
            恢复默认
          </Button>
        }
      >
        <Box sx={{ marginTop: '-12px' }}>
          <ZoneHeading icon={MoreIcon}>右键菜单</ZoneHeading>
          <SettingsCard sx={{ padding: '12px' }}>
            <ChoiceChips
              label="右键菜单"
              options={CONTEXT_MENU_OPTIONS}
              chosen={contextMenuItems}
              onPress={toggleContextMenuItem}
            />
          </SettingsCard>
          <Typography variant="caption" sx={sectionCaptionSx}>
            默认仅启用高频编辑项；高级块操作可手动开启，且只会在对应上下文中显示。
          </Typography>
          <CommandZones />
        </Box>
      </SettingRow>
    </div>
  );
}

/**
 * Keeps the drag state below the chips and rows above, so a changing gap renders only the zones
 * again.
 */
function CommandZones() {
  const toolbar = useStore((state) => state.toolbarOrder ?? DEFAULT_TOOLBAR_ORDER);
  const floating = useStore((state) => state.floatingPanelItems ?? AI_TOOLBAR_ITEMS);
  // The listeners in `useCommandMoves` depend on this object. A new one on each render would set
  // them up again whenever the gap changes and forget that the pointer has moved, so a drop right
  // after that would be ignored.
  const layout = useMemo(() => ({ toolbar, floating }), [toolbar, floating]);
  const moves = useCommandMoves(layout);
  // The board has to enclose all three zones: both the search for a gap and the one for the tile
  // to focus look only inside it.
  return (
    <Box ref={moves.board} sx={{ cursor: moves.dragged && 'grabbing' }}>
      {ZONES.map((zone) => (
        <CommandZone key={zone} zone={zone} ids={entriesOf(layout, zone)} moves={moves} />
      ))}
      <DragGhost moves={moves} />
    </Box>
  );
}
