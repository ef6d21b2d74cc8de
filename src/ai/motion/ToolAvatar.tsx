/*
 * Shows a tool's icon and three dots by turns. ToolAvatar looks the icon up and hands it to Turns,
 * whose effect sets one timer for the current turn; the change of state it causes sets the next. A
 * tool without an icon gets the dots alone.
 */
import Box from '@mui/material/Box';
import type { CSSObject } from '@mui/material/styles';
import { type ReactElement, useEffect, useState } from 'react';
import { stillForm } from '../../ui/styles/stillForm';
import { prefersReducedMotion } from '../../utils/dom/prefersReducedMotion';
import { ThinkingDots } from './ThinkingDots';
import { toolIconFor } from './toolIcons';

interface ToolAvatarProps {
  readonly activeTool?: string | null;
  readonly iconSize?: number;
}

const SHOWN_MS = { icon: 1800, dots: 1400 } as const;

/** What the assistant is at: the icon of its tool in turn with three dots. */
export function ToolAvatar({ activeTool, iconSize = 14 }: ToolAvatarProps) {
  // The key makes another tool start with a fresh Turns, so its icon comes first even if the dots
  // were up.
  return <Turns key={activeTool} icon={toolIconFor(activeTool)} iconSize={iconSize} />;
}

function Turns({ icon, iconSize }: { readonly icon: ReactElement | null; readonly iconSize: number }) {
  const [turn, setTurn] = useState<keyof typeof SHOWN_MS>('icon');
  useEffect(() => {
    // With no timer the turn stays at 'icon': the icon stands still, or the dots do where there is
    // none.
    if (!icon || prefersReducedMotion()) return;
    const timer = setTimeout(() => setTurn(turn === 'icon' ? 'dots' : 'icon'), SHOWN_MS[turn]);
    return () => clearTimeout(timer);
  }, [icon, turn]);

  // The key mounts a new span at each turn, which is what plays the entry animation again. An
  // iconSize of 14 gives dots of round(3.92) = 4, and they never go below 3.
  return (
    <Box key={turn} component="span" sx={turnSx} style={{ fontSize: iconSize }}>
      {(turn === 'icon' && icon) || <ThinkingDots size={Math.max(3, Math.round(iconSize * 0.28))} gap={2} />}
    </Box>
  );
}

const turnSx: CSSObject = {
  display: 'inline-flex',
  '& svg': { fontSize: 'inherit' },
  animation: 'zezarAiTurn 280ms ease',
  '@keyframes zezarAiTurn': { from: { opacity: 0, transform: 'scale(0.85)' } },
  ...stillForm(),
};
