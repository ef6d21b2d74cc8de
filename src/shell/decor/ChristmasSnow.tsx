import Box from '@mui/material/Box';
import Portal from '@mui/material/Portal';
import { useEffect, useState } from 'react';
import { useStore } from 'zustand';
import { LAYERS } from '../../theme/layers';
import { Celebrations } from './Celebrations';
import { Snowfall } from './Snowfall';
import { SparkleBurst } from './SparkleBurst';
import { SurpriseImage } from './SurpriseImage';

/** The seasonal layer over a whole window: a frame, snow, and now and then a surprise. */
export function ChristmasSnow() {
  const [celebrations] = useState(() => new Celebrations());
  const { isHidden, burst, surprise } = useStore(celebrations.scene);
  useEffect(() => celebrations.start(), [celebrations]);
  useEffect(() => {
    const { dataset } = document.documentElement;
    dataset.zezarChristmas = 'true';
    return () => {
      delete dataset.zezarChristmas;
    };
  }, []);

  // Outside the root, which with a background lies beneath all dialogs.
  return (
    <Portal>
      <Box aria-hidden data-christmas-layer sx={[layerSx, isHidden && pausedSx]}>
        <Box sx={frameSx} />
        <Snowfall />
        {burst && <SparkleBurst key={`burst-${burst.id}`} burst={burst} />}
        {surprise && <SurpriseImage key={surprise.id} surprise={surprise} />}
      </Box>
    </Portal>
  );
}

const layerSx = {
  position: 'fixed',
  inset: 0,
  zIndex: LAYERS.snow,
  pointerEvents: 'none',
  contain: 'strict',
  '@media print': { display: 'none' },
} as const;

const pausedSx = { '& *': { animationPlayState: 'paused !important' } } as const;

/** A border image would ignore the rounded corners, so the middle is cut out of a gradient. */
const frameSx = {
  position: 'absolute',
  inset: 0,
  padding: '3px',
  borderRadius: '10px',
  background: 'linear-gradient(135deg, #a43e4b, #d6b56e, #37644c, #a43e4b)',
  mask: 'linear-gradient(#000 0 0) content-box exclude, linear-gradient(#000 0 0)',
} as const;
