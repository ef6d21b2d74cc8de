/*
 * Shows the theme's raw values: palette colours and surfaces as swatches, glass styles as labelled
 * boxes, and blur, radius and motion constants as plain lists. Most of it is read from the live
 * theme or the constants by Object.entries, so new surface entries and constants appear by
 * themselves, while palette colours, glass kinds and opacities are listed by hand.
 */
import Box from '@mui/material/Box';
import { type Theme, useTheme } from '@mui/material/styles';
import { GLASS_BLUR, type GlassKind, glassSx, RADII } from '../theme/glass';
import { DURATION_MS, EASING } from '../theme/motion';
import { glassPaneSx, paneSurfaceSx, toolbarGlassSx } from '../theme/panes';
import { Section } from './Section';

/**
 * A type has no values at run time, so the kinds are repeated here. The compiler rejects a wrong
 * name but does not report a missing one: a kind added to GlassKind must be added here too.
 */
const GLASS_KINDS: readonly GlassKind[] = ['popover', 'floating', 'window', 'bar', 'card', 'chip', 'scrim'];

export function TokenSamples() {
  const theme = useTheme();
  // Surface entries are sorted by name: one that starts with 'shadow' is a box-shadow value and
  // would be no valid background, so it is drawn around a box, and the rest become swatches.
  return (
    <>
      <Section title="Colours">
        {Object.entries(paletteColors(theme)).map(([name, color]) => (
          <Swatch key={name} name={name} value={color} />
        ))}
      </Section>
      <Section title="Surfaces">
        {Object.entries(theme.custom.surface).map(([name, value]) =>
          name.startsWith('shadow') ? (
            <Box key={name} sx={{ padding: '12px', borderRadius: '8px', boxShadow: value, fontSize: '12px' }}>
              {name}
            </Box>
          ) : (
            <Swatch key={name} name={name} value={value} />
          ),
        )}
      </Section>
      <Box sx={{ display: 'flex', flexWrap: 'wrap', gap: '16px', margin: '24px 4px' }}>
        {GLASS_KINDS.map((kind) => (
          <Box key={kind} sx={[glassSx(theme, kind, { radius: 'md' }), SURFACE]}>
            {kind}
          </Box>
        ))}
        {[1, 0.93, 0.8, 0.6, 0.35].map((opacity) => (
          <Box key={opacity} sx={[glassPaneSx(theme, { opacity }), SURFACE]}>
            glass pane {opacity}
          </Box>
        ))}
        <Box sx={[paneSurfaceSx(theme, 0.8), SURFACE]}>pane surface 0.8</Box>
        <Box sx={[toolbarGlassSx(theme), SURFACE, { borderRadius: '10px' }]}>toolbar glass</Box>
      </Box>
      <Section title="Blur, radii and motion" sx={{ alignItems: 'flex-start', gap: '32px' }}>
        <Values title="Backdrop filters" values={GLASS_BLUR} />
        <Values title="Radii" values={RADII} />
        <Values title="Easing" values={EASING} />
        <Values title="Milliseconds" values={DURATION_MS} />
      </Section>
    </>
  );
}

/**
 * Stands last or near last in the sx arrays, so its padding, width and font size win over the
 * glass styles. It is declared below its user, which works because it is read only on rendering,
 * after the module has loaded.
 */
const SURFACE = { padding: '18px 16px', minWidth: '110px', fontSize: '12px' };

/**
 * Picks single colours because a MUI palette also holds nested objects and functions, which a
 * swatch could not show. The keys become the labels and the React keys.
 */
function paletteColors({ palette }: Theme): Record<string, string> {
  return {
    primary: palette.primary.main,
    secondary: palette.secondary.main,
    error: palette.error.main,
    warning: palette.warning.main,
    info: palette.info.main,
    success: palette.success.main,
    background: palette.background.default,
    paper: palette.background.paper,
    text: palette.text.primary,
    'text, secondary': palette.text.secondary,
    divider: palette.divider,
  };
}

/**
 * The value is used twice, as the background and as the text below it, so it must be a CSS colour.
 */
function Swatch({ name, value }: { readonly name: string; readonly value: string }) {
  return (
    <Box sx={{ width: '128px', fontSize: '11px', lineHeight: 1.4 }}>
      <Box
        sx={{
          height: '34px',
          borderRadius: '8px',
          border: '1px solid',
          borderColor: 'divider',
          bgcolor: value,
        }}
      />
      <strong>{name}</strong>
      <Box sx={{ color: 'text.secondary' }}>{value}</Box>
    </Box>
  );
}

interface ValuesProps {
  readonly title: string;
  /**
   * Accepts text and numbers alike, since both are only printed.
   */
  readonly values: Readonly<Record<string, string | number>>;
}

function Values({ title, values }: ValuesProps) {
  return (
    <Box sx={{ fontSize: '12px' }}>
      <strong>{title}</strong>
      {Object.entries(values).map(([name, value]) => (
        <Box key={name}>
          {name}: {value}
        </Box>
      ))}
    </Box>
  );
}
