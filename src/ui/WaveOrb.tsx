import Box from '@mui/material/Box';
import { alpha, type CSSObject, lighten, type SxProps, type Theme, useTheme } from '@mui/material/styles';
import { useEffect, useState } from 'react';
import { accentIconColor } from '../theme/accentTextColor';
import { clamp } from '../utils/clamp';
import { sxList } from './styles/sxList';

interface WaveOrbProps {
  readonly percent?: number | null;
  /** In place of the figure. */
  readonly label?: string;
  /** The diameter in px. */
  readonly size?: number;
  readonly accentColor?: string;
  readonly sx?: SxProps<Theme>;
}

/** From this level on the liquid lies behind the text. */
const TEXT_LEVEL = 52;

/** In per cent. The crests rise above the level, and an empty sphere is to show none. */
const EMPTY_DEPTH = 116;

/** A percentage as a glass sphere with a slowly moving liquid in it. */
export function WaveOrb({ percent, label, size = 120, accentColor, sx }: WaveOrbProps) {
  const { palette } = useTheme();
  const look = { accent: accentColor ?? palette.primary.main, isDark: palette.mode === 'dark', size };
  const value = typeof percent === 'number' && Number.isFinite(percent) ? clamp(percent, 0, 100) : null;
  const level = useLevel(value ?? 0);
  const text = label ?? (value === null ? '—' : `${Math.round(value)}%`);

  return (
    <Box sx={[sphereSx(look), ...sxList(sx)]}>
      <Box
        aria-hidden
        sx={LIQUID_SX}
        style={{ transform: `translateY(${level === 0 ? EMPTY_DEPTH : 100 - level}%)` }}
      >
        {waves(look.accent).map((wave) => (
          <Box key={wave.borderRadius} sx={[WAVE_SX, wave]} />
        ))}
      </Box>
      <Box aria-hidden sx={glossSx(look)} />
      <Box component="span" sx={textSx(look, text, level >= TEXT_LEVEL)}>
        {text}
      </Box>
    </Box>
  );
}

/** A frame late, so that the liquid rises into place. */
function useLevel(value: number): number {
  const [level, setLevel] = useState(0);
  useEffect(() => {
    const frame = requestAnimationFrame(() => setLevel(value));
    return () => cancelAnimationFrame(frame);
  }, [value]);
  return level;
}

interface Look {
  readonly accent: string;
  readonly isDark: boolean;
  readonly size: number;
}

function sphereSx({ accent, isDark, size }: Look): CSSObject {
  const ring = isDark ? alpha(accent, 0.22) : 'rgba(22,22,24,0.08)';
  return {
    position: 'relative',
    flex: 'none',
    display: 'grid',
    placeItems: 'center',
    width: `${size}px`,
    height: `${size}px`,
    overflow: 'hidden',
    borderRadius: '50%',
    border: `${Math.max(3, Math.round(size / 30))}px solid rgba(255,255,255,${isDark ? 0.08 : 0.9})`,
    backgroundColor: isDark ? 'rgba(0,0,0,0.28)' : 'rgba(255,255,255,0.55)',
    boxShadow: `inset 0 2px ${Math.round(size / 9)}px rgba(0,0,0,${isDark ? 0.4 : 0.1}), 0 0 0 1px ${ring}`,
  };
}

const LIQUID_SX: CSSObject = {
  position: 'absolute',
  inset: 0,
  transition: 'transform 1400ms cubic-bezier(0.22, 1, 0.36, 1)',
};

/** A large rounded square that turns: what is seen of its upper edge looks like a wave. */
const WAVE_SX: CSSObject = {
  position: 'absolute',
  top: 0,
  left: '-50%',
  width: '200%',
  height: '200%',
  animationName: 'zezarWaveSpin',
  animationTimingFunction: 'linear',
  animationIterationCount: 'infinite',
  '@keyframes zezarWaveSpin': { from: { transform: 'rotate(0deg)' }, to: { transform: 'rotate(360deg)' } },
  '@media (prefers-reduced-motion: reduce)': { animationName: 'none' },
};

/** From back to front. */
function waves(accent: string) {
  const front = `linear-gradient(${alpha(lighten(accent, 0.08), 0.95)}, ${alpha(accent, 0.78)})`;
  return [
    {
      borderRadius: '40%',
      background: alpha(accent, 0.3),
      animationDuration: '7s',
      animationDirection: 'reverse',
    },
    { borderRadius: '42%', background: alpha(accent, 0.5), animationDuration: '9s' },
    { borderRadius: '38%', background: front, animationDuration: '5.5s' },
  ];
}

function glossSx({ isDark }: Look): CSSObject {
  return {
    position: 'absolute',
    inset: 0,
    borderRadius: '50%', // Above the moving liquid the sphere's own edge doesn't always cut it.
    background: `radial-gradient(circle at 30% 22%, rgba(255,255,255,${isDark ? 0.16 : 0.55}), transparent 42%)`,
    pointerEvents: 'none',
  };
}

function textSx({ accent, isDark, size }: Look, text: string, isOnLiquid: boolean): CSSObject {
  const dryColor = accentIconColor(isDark ? lighten(accent, 0.3) : accent, isDark);
  // The waves reach the figure before the level does, and have its colour.
  const rim = isDark ? '#1f1f22' : '#fff';
  const dryShadow = `0 0 2px ${rim}, 0 0 2px ${rim}, 0 0 3px ${rim}, 0 0 5px ${rim}`;
  return {
    position: 'relative',
    fontSize: `${Math.round(size * (text.length > 3 ? 0.22 : 0.26))}px`,
    fontWeight: 700,
    fontVariantNumeric: 'tabular-nums',
    lineHeight: 1,
    color: isOnLiquid ? '#fff' : dryColor,
    textShadow: isOnLiquid ? '0 0 2px rgba(0,0,0,0.35), 0 1px 6px rgba(0,0,0,0.4)' : dryShadow,
    transition: 'color 400ms ease, text-shadow 400ms ease',
  };
}
