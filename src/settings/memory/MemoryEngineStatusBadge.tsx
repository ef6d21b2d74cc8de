/*
 * Shows the engine's state as a coloured dot with a short text. A table maps each state to its
 * look, and the living states add a pulsing halo around the dot. The colour is set once on the
 * outer box, and dot and halo take it over through currentColor.
 */
import Box from '@mui/material/Box';
import { type CSSObject, keyframes } from '@mui/material/styles';
import { stillForm } from '../../ui/styles/stillForm';
import type { ShownStatus } from './useEngineStatus';

/**
 * Shared by idle and loading, which a user can't tell apart.
 */
const STARTING = { color: 'warning.main', text: '启动中', isAlive: true };

/**
 * Needs an entry for every state, since the badge destructures the result without a fallback.
 */
const LOOKS = {
  idle: STARTING,
  loading: STARTING,
  ready: { color: 'success.main', text: '运行中', isAlive: true },
  failed: { color: 'error.main', text: '启动失败', isAlive: false },
  restart: { color: 'warning.main', text: '需要重启', isAlive: false },
};

export function MemoryEngineStatusBadge({ state }: Pick<ShownStatus, 'state'>) {
  const { color, text, isAlive } = LOOKS[state];
  return (
    <Box
      role="status"
      sx={{ display: 'flex', alignItems: 'center', gap: '8px', color, fontSize: '12px', fontWeight: 600 }}
    >
      <Box sx={[dotSx, isAlive && haloSx]} />
      {text}
    </Box>
  );
}

/**
 * The halo has faded at 80 percent, which leaves about half a second of rest in each 2.4 second
 * round.
 */
const spread = keyframes({
  '0%': { transform: 'scale(1)', opacity: 0.5 },
  '80%, 100%': { transform: 'scale(2.6)', opacity: 0 },
});

/**
 * Has to stand above the halo's styles, which spread it while the module loads.
 */
const dotSx: CSSObject = {
  width: '8px',
  height: '8px',
  borderRadius: '50%',
  backgroundColor: 'currentColor',
};

const haloSx: CSSObject = {
  '&::after': {
    ...dotSx,
    content: '""',
    display: 'block',
    animation: `${spread} 2.4s ease-out infinite`,
    ...stillForm(),
  },
};
