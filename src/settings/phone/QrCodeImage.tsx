/*
 * Draws a QR code in a white square, blurred beneath a button that covers it until it is revealed.
 * It keeps no state: the caller owns the image and the revealed flag, and a click only reports
 * through onReveal.
 */
import Box from '@mui/material/Box';
import ButtonBase from '@mui/material/ButtonBase';
import type { CSSObject } from '@mui/material/styles';

interface QrCodeImageProps {
  readonly image?: string | null;
  readonly revealed: boolean;
  readonly onReveal?: () => void;
  readonly size?: number;
  /** Lies over the code while that is blurred. */
  readonly placeholder?: string;
}

/**
 * Darkens the blurred code, so that white text stands out from its light areas.
 */
const VEIL: CSSObject = {
  color: '#ffffff',
  backgroundColor: 'rgba(0, 0, 0, 0.25)',
  textShadow: '0 1px 4px rgba(0, 0, 0, 0.7)',
  fontWeight: 600,
};

/** The ground is white in both colour modes, so the dark mode's secondary text could not be read on it. */
const WITHOUT_VEIL: CSSObject = { color: 'rgba(0, 0, 0, 0.6)' };

/**
 * Without an image the button is disabled and just carries the placeholder; with neither an image
 * nor a button, when revealed, the frame is blank.
 */
export function QrCodeImage({ image, revealed, onReveal, size = 220, placeholder }: QrCodeImageProps) {
  return (
    <Box sx={frameSx(size)}>
      {image && (
        <Box
          component="img"
          src={image}
          alt="二维码"
          draggable={false}
          sx={{
            width: '100%',
            height: '100%',
            filter: revealed ? 'none' : 'blur(14px)',
            transition: 'filter 200ms',
          }}
        />
      )}
      {!revealed && (
        <ButtonBase
          disabled={!image}
          onClick={onReveal}
          sx={{
            position: 'absolute',
            inset: 0,
            fontFamily: 'inherit',
            fontSize: '14px',
            ...(image ? VEIL : WITHOUT_VEIL),
          }}
        >
          {placeholder}
        </ButtonBase>
      )}
    </Box>
  );
}

/**
 * The size includes border and padding: 220 leaves 220 - 2 - 12 = 206 pixels for the image. The
 * relative position anchors the button laid over it, and the hidden overflow cuts off the blur at
 * the frame.
 */
function frameSx(size: number): CSSObject {
  return {
    position: 'relative',
    flex: 'none',
    boxSizing: 'border-box',
    width: `${size}px`,
    height: `${size}px`,
    padding: '6px',
    overflow: 'hidden',
    border: '1px solid',
    borderColor: 'divider',
    borderRadius: '12px',
    backgroundColor: '#ffffff',
  };
}
