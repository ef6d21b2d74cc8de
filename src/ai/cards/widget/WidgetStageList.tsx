/*
 * Draws the stages of a widget in the making as an ordered list with a mark before each.
 * describeStages works out labels and states; the state then picks the mark and doubles as the
 * class name that the styles below match.
 */
import Box from '@mui/material/Box';
import { SuccessIcon } from '../../../icons/controlIcons';
import type { WidgetProgress } from '../../actions/progressStores';
import { Spinner } from '../parts/cardParts';
import { describeStages } from './widgetStages';

/**
 * Takes the text colour of its line through currentColor.
 */
const DOT = <Box sx={{ width: 5, height: 5, borderRadius: '50%', backgroundColor: 'currentColor' }} />;

const MARKS = {
  done: <SuccessIcon color="success" sx={{ fontSize: 14 }} />,
  current: <Spinner />,
  skipped: DOT,
  later: DOT,
};

export function WidgetStageList({ progress }: { readonly progress?: WidgetProgress }) {
  return (
    <Box component="ol" sx={listSx}>
      {describeStages(progress).map(({ stage, label, state }) => (
        <li key={stage} className={state} aria-current={state === 'current' ? 'step' : undefined}>
          <div>{MARKS[state]}</div>
          {label}
        </li>
      ))}
    </Box>
  );
}

/**
 * The fixed 14px column keeps the labels aligned, though the marks are 5, 12 and 14px wide.
 */
const listSx = {
  display: 'grid',
  gap: '3px',
  margin: 0,
  padding: 0,
  fontSize: '12.5px',
  '& li': { display: 'flex', alignItems: 'center', gap: '8px' },
  '& li > div': { display: 'grid', placeItems: 'center', width: 14 },
  '& .current': { fontWeight: 600 },
  '& .skipped, & .later': { opacity: 0.5 },
} as const;
