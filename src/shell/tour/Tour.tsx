/*
 * Shows one onboarding card at a time over the window, as the index into ONBOARDING_STEPS decides.
 * The step and the mounted card go to usePlacement, whose result positions the card, the hole in
 * the spotlight and the arrow. Buttons and arrow keys share goOn and goBack, while closing,
 * skipping and going on from the last step all end in onFinish.
 */
import Box from '@mui/material/Box';
import Modal from '@mui/material/Modal';
import { type KeyboardEvent, useState } from 'react';
import { LAYERS } from '../../theme/layers';
import { Arrow } from './Arrow';
import { Spotlight } from './Spotlight';
import { StepButtons } from './StepButtons';
import { DESCRIPTION_ID, StepContent, TITLE_ID } from './StepContent';
import { ONBOARDING_STEPS } from './steps';
import { useTourColors } from './tourColors';
import { usePlacement } from './usePlacement';

/** Walks through the cards, above everything else. Skipping finishes it as well. */
export function Tour({ onFinish }: { readonly onFinish: () => void }) {
  const [index, setIndex] = useState(0);
  const step = ONBOARDING_STEPS[index];
  // State and not a ref: the render after mounting hands the element to usePlacement, which can't
  // measure before that.
  const [card, setCard] = useState<HTMLElement | null>(null);
  const placement = usePlacement(step, card);
  const { paper } = useTourColors();
  // Stands below the hooks, which must run in the same order on every render.
  if (!step) return null;

  const goOn = () => (index === ONBOARDING_STEPS.length - 1 ? onFinish() : setIndex(index + 1));
  const goBack = () => setIndex(Math.max(0, index - 1));
  const hearKey = (event: KeyboardEvent) => {
    event.stopPropagation(); // The window's own keys would open things beneath the tour.
    if (event.key === 'ArrowRight') goOn();
    else if (event.key === 'ArrowLeft') goBack();
  };

  // The height is left out on purpose: the content sets it, and usePlacement measures the result.
  const { left, top, width } = placement;
  return (
    <Modal open hideBackdrop onClose={onFinish} onKeyDown={hearKey} sx={{ zIndex: LAYERS.tour }}>
      <Box sx={overlaySx}>
        <Spotlight hole={placement.pointing?.spotlight} />
        <Box
          ref={setCard}
          role="dialog"
          aria-modal
          aria-labelledby={TITLE_ID}
          aria-describedby={DESCRIPTION_ID}
          style={{ left, top, width, backgroundColor: paper }}
          sx={cardSx}
        >
          <Box sx={textSx}>
            <StepContent step={step} onSkip={onFinish} />
          </Box>
          <StepButtons index={index} count={ONBOARDING_STEPS.length} onBack={goBack} onNext={goOn} />
        </Box>
        <Arrow placement={placement} />
      </Box>
    </Modal>
  );
}

const overlaySx = { position: 'absolute', inset: 0, outline: 'none', WebkitAppRegion: 'no-drag' } as const;

/**
 * The 32px are twice the MARGIN of placeCard, so change them together.
 */
const cardSx = {
  position: 'absolute',
  display: 'flex',
  flexDirection: 'column',
  maxHeight: 'calc(100vh - 32px)',
  padding: '16px 24px 22px',
  border: 1,
  borderColor: 'divider',
  borderRadius: '20px',
  boxShadow: '0 20px 60px rgba(0, 0, 0, 0.28)',
} as const;

/** In a low window it scrolls, and the buttons below it stay in sight. */
const textSx = {
  minHeight: 0,
  overflowY: 'auto',
  margin: '0 -24px -4px',
  padding: '0 24px 4px', // room for the note, which stands askew
} as const;
