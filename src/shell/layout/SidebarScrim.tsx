import ButtonBase from '@mui/material/ButtonBase';
import { useEffect } from 'react';
import { RADII } from '../../theme/glass';
import { collapseSidebar } from './sidebarState';

/** Covers the content beneath the floating sidebar. A click on it, and Escape, close the sidebar. */
export function SidebarScrim() {
  useEffect(() => {
    const hearKey = (event: KeyboardEvent) => {
      if (event.key === 'Escape' && !event.isComposing) collapseSidebar();
    };
    window.addEventListener('keydown', hearKey);
    return () => window.removeEventListener('keydown', hearKey);
  }, []);
  return <ButtonBase disableRipple aria-label="关闭侧栏" onClick={collapseSidebar} sx={scrimSx} />;
}

const scrimSx = {
  position: 'absolute',
  inset: 0,
  zIndex: 49,
  borderRadius: `${RADII.lg}px`,
  backgroundColor: 'rgba(0, 0, 0, 0.16)',
  cursor: 'default',
} as const;
