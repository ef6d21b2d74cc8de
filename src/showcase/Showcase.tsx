/*
 * Puts all sample groups on one page under a bar that changes colour mode, background and primary
 * colour. The query string gives the three starting values; after that they live in React state
 * and flow down through PageTheme, so a change restyles every sample at once. Choices are not
 * written back to the address, and a reload returns to what the query says.
 */
import Box from '@mui/material/Box';
import GlobalStyles from '@mui/material/GlobalStyles';
import { alpha } from '@mui/material/styles';
import { useState } from 'react';
import { PageTheme } from '../theme/PageTheme';
import { toolbarGlassSx } from '../theme/panes';
import type { ColorMode } from '../theme/useColorMode';
import { ErrorProvider } from '../ui/notify/ErrorProvider';
import { SegmentedControl } from '../ui/SegmentedControl';
import { scrollbarSx } from '../ui/styles/scrollbars';
import { colorSwatchSx } from '../ui/styles/settings';
import { ControlSamples } from './ControlSamples';
import { IconSamples } from './IconSamples';
import { LinkedTodoSamples } from './LinkedTodoSamples';
import { ListSamples } from './ListSamples';
import { OrbSamples } from './OrbSamples';
import { PopupSamples } from './PopupSamples';
import { TextSamples } from './TextSamples';
import { TokenSamples } from './TokenSamples';
import wallpaper from './wallpaper.svg';

const COLORS = ['#1976d2', '#6b5bd2', '#0f8a6d', '#d2691e', '#e0b43c', '#4b4b55'];
/**
 * Read once when the module loads. For example, ?mode=dark&photo&primary=%236b5bd2 starts dark, on
 * the photograph and in violet; the # must be written as %23, or the browser takes the rest as the
 * fragment.
 */
const start = new URLSearchParams(location.search);

/** Every control, colour, icon and notice of the program, to check the look by eye. */
export function Showcase() {
  // Anything but exactly 'dark' gives light, including a missing parameter.
  const [mode, setMode] = useState<ColorMode>(start.get('mode') === 'dark' ? 'dark' : 'light');
  // Only the presence of the parameter counts, so ?photo is enough and ?photo=0 selects the
  // photograph too.
  const [background, setBackground] = useState(start.has('photo') ? 'photo' : 'plain');
  // The default applies only when the parameter is absent. A colour outside COLORS reaches the
  // theme as well, but then no swatch is marked, since selection compares the exact strings.
  const [primary, setPrimary] = useState(start.get('primary') ?? '#1976d2');
  const isPhoto = background === 'photo';

  // The wallpaper is set on the body, behind everything, and is fixed there while the box inside
  // scrolls. The bar's controls take the glass style only then.
  return (
    <PageTheme mode={mode} primaryColor={primary} onWallpaper={isPhoto}>
      {isPhoto && (
        <GlobalStyles styles={{ body: { background: `url("${wallpaper}") center / cover fixed` } }} />
      )}
      <ErrorProvider>
        <Box sx={[scrollbarSx, { height: '100%', overflow: 'auto', padding: '20px 28px 60px' }]}>
          <Box sx={{ display: 'flex', alignItems: 'center', gap: '16px', marginBottom: '24px' }}>
            <SegmentedControl
              ariaLabel="Colour mode"
              sx={isPhoto ? toolbarGlassSx : undefined}
              value={mode}
              onChange={setMode}
              options={[
                { value: 'light', label: 'Light' },
                { value: 'dark', label: 'Dark' },
              ]}
            />
            <SegmentedControl
              ariaLabel="Background"
              sx={isPhoto ? toolbarGlassSx : undefined}
              value={background}
              onChange={setBackground}
              options={[
                { value: 'plain', label: 'Plain' },
                { value: 'photo', label: 'Photograph' },
              ]}
            />
            {COLORS.map((color) => (
              <Box
                key={color}
                component="button"
                type="button"
                aria-label={color}
                onClick={() => setPrimary(color)}
                sx={colorSwatchSx({ color, selected: color === primary, isDark: mode === 'dark', alpha })}
              />
            ))}
          </Box>
          <ControlSamples />
          <PopupSamples />
          <ListSamples />
          <OrbSamples />
          <LinkedTodoSamples />
          <TokenSamples />
          <TextSamples />
          <IconSamples />
        </Box>
      </ErrorProvider>
    </PageTheme>
  );
}
