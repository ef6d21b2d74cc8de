/*
 * Draws a pin that is down or up as its caller says. It keeps no state: a click calls the handler,
 * and the look changes once a new value for active comes in. TitleBar feeds it from usePinned,
 * whose toggle waits for the answer of the bridge.
 */
import ButtonBase from '@mui/material/ButtonBase';
import { alpha, type CSSObject, type Theme } from '@mui/material/styles';
import Tooltip from '@mui/material/Tooltip';
import { ZezarPinIcon } from '../../icons/appIcons';

interface PinWindowButtonProps {
  readonly active: boolean;
  readonly onClick: () => void;
  /**
   * Serves as tooltip and as accessible name, so the caller has to change it together with the
   * state.
   */
  readonly label: string;
}

export function PinWindowButton({ active, onClick, label }: PinWindowButtonProps) {
  return (
    <Tooltip title={label}>
      <ButtonBase
        disableRipple
        aria-label={label}
        aria-pressed={active}
        onClick={onClick}
        sx={(theme) => buttonSx(theme, active)}
      >
        <ZezarPinIcon />
      </ButtonBase>
    </Tooltip>
  );
}

/**
 * Unpinned, the pin stands upright and faded until the pointer is over it.
 */
function buttonSx({ palette }: Theme, isActive: boolean): CSSObject {
  return {
    width: '28px',
    height: '28px',
    borderRadius: '7px',
    color: isActive ? palette.iconAccent : palette.text.secondary,
    backgroundColor: isActive ? alpha(palette.primary.main, 0.12) : 'transparent',
    opacity: isActive ? 1 : 0.58,
    transition: 'opacity 160ms ease, color 160ms ease, background-color 160ms ease',
    '&:hover': { opacity: 1 },
    '& svg': {
      fontSize: '16px',
      transform: isActive ? 'rotate(-35deg)' : 'none',
      transition: 'transform 160ms ease',
    },
  };
}
