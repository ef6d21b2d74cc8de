/*
 * Draws one surprise, either flying across the window or peeking out of its lower right corner. It
 * doesn't remove itself: the timer in Celebrations does, after the same duration that the
 * animation has here.
 */
import Box from '@mui/material/Box';
import { keyframes } from '@mui/material/styles';
import { CHRISTMAS_IMAGES } from '../rail/christmas/christmasImages';
import { FLYING_MS, STANDING_MS, type Surprise } from './Celebrations';

export function SurpriseImage({ surprise: { image, flies } }: { readonly surprise: Surprise }) {
  return (
    <Box
      component="img"
      src={CHRISTMAS_IMAGES[image]}
      alt=""
      draggable={false}
      data-christmas-surprise={image}
      sx={[imageSx, flies ? flyingSx : standingSx]}
    />
  );
}

/**
 * Added to the left offset of -220px, this leads from 480px left of the window to 40px beyond its
 * right edge, so the image enters and leaves unseen.
 */
const fly = keyframes({
  '0%': { transform: 'translateX(-260px)', opacity: 0 },
  '8%, 90%': { opacity: 0.9 },
  '100%': { transform: 'translateX(calc(100vw + 260px))', opacity: 0 },
});

const peek = keyframes({
  '0%': { transform: 'translateY(36px) rotate(5deg)', opacity: 0 },
  '15%, 75%': { transform: 'none', opacity: 1 },
  '100%': { transform: 'translateY(28px)', opacity: 0 },
});

const imageSx = {
  position: 'absolute',
  objectFit: 'contain',
  filter: 'drop-shadow(0 4px 6px rgba(0, 0, 0, 0.2))',
} as const;

const flyingSx = {
  top: '42px',
  left: '-220px',
  width: '200px',
  height: '100px',
  animation: `${fly} ${FLYING_MS}ms linear both`,
} as const;

/**
 * With reduced motion the image simply stands there until it is removed.
 */
const standingSx = {
  right: '18px',
  bottom: '52px',
  width: '86px',
  height: '100px',
  '@media (prefers-reduced-motion: no-preference)': {
    animation: `${peek} ${STANDING_MS}ms ease-in-out both`,
  },
} as const;
