/*
 * Draws minimize, maximize and close for a window whose frame the page has to supply, at the end
 * of the bar that the caller names. The side decides order and width of the buttons. A press goes
 * straight to the bridge, and no state is kept here. While the buttons are mounted, a global style
 * also draws a line around the whole window.
 */
import Box from '@mui/material/Box';
import ButtonBase from '@mui/material/ButtonBase';
import GlobalStyles from '@mui/material/GlobalStyles';
import type { CSSObject, Theme } from '@mui/material/styles';
import Tooltip from '@mui/material/Tooltip';
import { useI18n } from '../../i18n/translate';
import { LAYERS } from '../../theme/layers';
import { WindowIcon } from './icons';

type Side = 'left' | 'right';
/**
 * Each name is used four times: in ORDER, in the translation key, as the shape in WindowIcon and
 * as the method of the bridge's window. A new one needs all of them.
 */
type ButtonName = 'minimize' | 'maximize' | 'close';

/**
 * From left to right. Close is the outermost button on both sides.
 */
const ORDER: Readonly<Record<Side, readonly ButtonName[]>> = {
  left: ['close', 'minimize', 'maximize'],
  right: ['minimize', 'maximize', 'close'],
};

/** For windows without a frame of the system's. */
export function WindowButtons({ side }: { readonly side: Side }) {
  const { t } = useI18n();
  // The buttons must fit the room that getBarLayout reserves: three of 25 pixels make 75 of 76 at
  // the left, three of 46 make 138 of 140 at the right.
  return (
    <Box
      sx={{
        position: 'absolute',
        top: 0,
        [side]: 0,
        display: 'flex',
        height: '100%',
        WebkitAppRegion: 'no-drag',
      }}
    >
      <GlobalStyles styles={edgeSx} />
      {ORDER[side].map((name) => {
        const label = t(`toolbar.windowButtons.${name}`);
        return (
          <Tooltip key={name} title={label}>
            <ButtonBase
              disableRipple
              aria-label={label}
              onClick={() => press(name)}
              sx={[{ width: side === 'left' ? '25px' : '46px' }, name === 'close' ? closeButtonSx : buttonSx]}
            >
              <WindowIcon name={name} />
            </ButtonBase>
          </Tooltip>
        );
      })}
    </Box>
  );
}

/**
 * Calls the bridge's method of that name. Nobody waits for the result, so a rejection is caught
 * here and logged.
 */
function press(name: ButtonName): void {
  appBridge.window[name]().catch((error) => console.error(error));
}

/**
 * Such a window has no shadow either: without a line, notes that lie over each other look like one. One as wide as the screen
 * lies over nothing.
 */
const edgeSx = ({ palette }: Theme): CSSObject => ({
  '@media not (device-width: 100vw)': {
    'body::after': {
      content: '""',
      position: 'fixed',
      inset: 0,
      zIndex: LAYERS.titleBar,
      border: `1px solid ${palette.text.disabled}`,
      pointerEvents: 'none',
    },
  },
});

const TRANSITION = 'background-color 160ms ease, color 160ms ease';

const buttonSx = { transition: TRANSITION, '&:hover': { backgroundColor: 'action.hover' } } as const;

/**
 * White also reaches the cross, because WindowIcon strokes with the current colour.
 */
const closeButtonSx = ({ palette }: Theme): CSSObject => ({
  transition: TRANSITION,
  '&:hover': { backgroundColor: palette.error.main, color: '#ffffff' },
  '&:active': { backgroundColor: palette.error.dark || '#c50d1d', color: '#ffffff' },
});
