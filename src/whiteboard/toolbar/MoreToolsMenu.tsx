/*
 * Shows the menu of further tools, followed by what can be inserted. One local function draws each
 * entry, so they share their look and their way of closing. The menu keeps no state: its owner
 * opens it by passing an anchor, and is told through callbacks when to close it and what was
 * chosen.
 */
import Box from '@mui/material/Box';
import Divider from '@mui/material/Divider';
import ListSubheader from '@mui/material/ListSubheader';
import Menu from '@mui/material/Menu';
import MenuItem from '@mui/material/MenuItem';
import { keepEvents } from '../../utils/dom/keepEvents';
import { CodeIcon, DiagramIcon, NoteCardIcon } from './toolIcons';
import { EXTRA_TOOLS, type Tool } from './tools';

export interface InsertionHandlers {
  readonly onMermaidCreate: () => void;
  readonly onSvgCreate: () => void;
  readonly onNoteReference: () => void;
}

interface MoreToolsMenuProps extends InsertionHandlers {
  /**
   * The element that the menu hangs from; null keeps it closed.
   */
  readonly anchor: HTMLElement | null;
  readonly activeTool: string;
  readonly onTool: (tool: Tool) => void;
  readonly onClose: () => void;
}

/** The rarer tools, and what can be inserted. */
export function MoreToolsMenu({ anchor, activeTool, onTool, onClose, ...insertions }: MoreToolsMenuProps) {
  // Takes a whole tool, or just a label and an icon. Without a type an entry is never marked as
  // selected, since undefined equals no activeTool. The label is also the React key, so it has to
  // differ between the tools of the list.
  const entry = (
    { type, label, shortcut, icon: Icon }: Omit<Tool, 'type'> & Partial<Tool>,
    run: () => void,
  ) => (
    <MenuItem
      key={label}
      selected={type === activeTool}
      onClick={() => {
        // Closing comes first, so the menu is told to go even if the action throws.
        onClose();
        run();
      }}
      sx={{ gap: 1.25, minWidth: 188 }}
    >
      <Icon sx={{ fontSize: 18 }} />
      {label}
      <Box component="span" sx={{ marginLeft: 'auto', fontSize: '12px', color: 'text.secondary' }}>
        {shortcut}
      </Box>
    </MenuItem>
  );

  return (
    <Menu
      {...keepEvents}
      open={anchor !== null}
      anchorEl={anchor}
      onClose={onClose}
      anchorOrigin={{ vertical: 46, horizontal: 'right' }}
      transformOrigin={{ vertical: 'top', horizontal: 'right' }}
    >
      {EXTRA_TOOLS.map((tool) => entry(tool, () => onTool(tool)))}
      <Divider />
      <ListSubheader sx={{ background: 'none', fontSize: '12px', lineHeight: '24px', paddingX: '22px' }}>
        成图
      </ListSubheader>
      {entry({ label: 'Mermaid 图表', icon: DiagramIcon }, insertions.onMermaidCreate)}
      {entry({ label: 'SVG 源码', icon: CodeIcon }, insertions.onSvgCreate)}
      <Divider />
      {entry({ label: '引用笔记', icon: NoteCardIcon }, insertions.onNoteReference)}
    </Menu>
  );
}
