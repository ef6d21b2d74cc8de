/*
 * Runs a store widget inside its details drawer. useTrial turns the store id into a draft id or an
 * error, and the draft id is given to WidgetFrame as an instance id, so the trial runs in a frame
 * like any instance.
 */
import Box from '@mui/material/Box';
import CircularProgress from '@mui/material/CircularProgress';
import Typography from '@mui/material/Typography';
import { DrawerSection } from '../../ui/storeCards/DrawerSection';
import { cardSurfaceSx } from '../../ui/styles/cards';
import { WidgetFrame } from '../frame/WidgetFrame';
import { useTrial } from './useTrial';

/** A store widget, running on data that is thrown away afterwards. */
export function WidgetTrialPreview({ storeId }: { readonly storeId: string }) {
  // With neither value the trial is still being prepared and the spinner shows. An error takes the
  // spinner's place, so a failed start does not look like a slow one.
  const { draftId, error } = useTrial(storeId);
  return (
    <DrawerSection title="试用" caption="可以直接操作，试用数据不会保存。">
      <Box
        sx={[
          cardSurfaceSx,
          { display: 'grid', placeItems: 'center', minHeight: '120px', overflow: 'hidden' },
        ]}
      >
        {error && (
          <Typography variant="body2" color="error" sx={{ padding: 2 }}>
            {error}
          </Typography>
        )}
        {!error && !draftId && <CircularProgress size={24} />}
        {draftId && <WidgetFrame instanceId={draftId} size="medium" surface="note" maxHeight={520} />}
      </Box>
    </DrawerSection>
  );
}
