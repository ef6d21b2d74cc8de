/*
 * Reports a click to the parent, which owns the state; `isOpen` only picks the tooltip and tells
 * screen readers whether the sidebar is expanded.
 */
import IconButton from '@mui/material/IconButton';
import Tooltip from '@mui/material/Tooltip';
import { SidebarIcon } from './toolbarIcons';

interface SidebarToggleProps {
  readonly isOpen: boolean;
  readonly onToggle: () => void;
}

export function SidebarToggle({ isOpen, onToggle }: SidebarToggleProps) {
  return (
    <Tooltip title={isOpen ? '收起侧栏' : '展开侧栏'}>
      <IconButton aria-expanded={isOpen} onClick={onToggle}>
        <SidebarIcon fontSize="small" />
      </IconButton>
    </Tooltip>
  );
}
