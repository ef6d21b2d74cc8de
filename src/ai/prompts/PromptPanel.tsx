/*
 * Frames the list or the form of the quick prompts with a title, a close button and, where onBack
 * is given, a way back. It scrolls itself into view when it appears.
 */
import Box from '@mui/material/Box';
import Typography from '@mui/material/Typography';
import type { ReactNode } from 'react';
import { ChevronLeftIcon, CloseIcon } from '../../icons/controlIcons';
import { CompactIconButton } from '../../ui/CompactIconButton';

interface PromptPanelProps {
  readonly title: string;
  readonly onBack?: () => void;
  readonly onClose: () => void;
  readonly children: ReactNode;
}

export function PromptPanel({ title, onBack, onClose, children }: PromptPanelProps) {
  // Another title makes a new box, so going from the list to the form runs the ref again and
  // scrolls anew. As bringIntoView is the same function in every render, typing in the form
  // doesn't set it off.
  return (
    <Box key={title} ref={bringIntoView} component="section" aria-label="快捷方式编辑面板" sx={panelSx}>
      <Box sx={{ display: 'flex', alignItems: 'center', gap: '4px', marginBottom: '8px' }}>
        {onBack && (
          <CompactIconButton title="返回快捷方式列表" onClick={onBack}>
            <ChevronLeftIcon />
          </CompactIconButton>
        )}
        <Typography sx={{ flex: 1, fontSize: '13px', fontWeight: 600 }}>{title}</Typography>
        <CompactIconButton title="关闭快捷方式编辑面板" onClick={onClose}>
          <CloseIcon />
        </CompactIconButton>
      </Box>
      {children}
    </Box>
  );
}

/** It is higher than the chips whose place it takes. */
function bringIntoView(panel: HTMLElement | null): void {
  // React also calls this with null when the panel goes. A panel already in full view is not
  // moved.
  panel?.scrollIntoView?.({ block: 'nearest' });
}

const panelSx = {
  boxSizing: 'border-box',
  width: '100%',
  maxWidth: '520px',
  padding: '8px 12px 10px',
  border: '1px solid',
  borderColor: 'divider',
  borderRadius: '12px',
  textAlign: 'left',
} as const;
