/*
 * Offers calendars as a column of buttons with one marked as chosen. It is controlled: a click
 * only reports the id, and the mark moves when the parent passes a new chosenId. The CalDAV and
 * Google pages both map their own entries to the shape used here.
 */
import Box from '@mui/material/Box';
import ButtonBase from '@mui/material/ButtonBase';
import Chip from '@mui/material/Chip';
import Stack from '@mui/material/Stack';
import { SuccessIcon } from '../../../icons/controlIcons';
import { choiceFrameSx } from '../../shared/choiceFrameSx';
import { SettingsSectionLabel } from '../../shared/SettingsSectionLabel';
import { Caption, CardTitle } from '../../shared/texts';

/**
 * The id must be unique within the list, as it is both the key and what is compared with chosenId.
 */
interface OfferedCalendar {
  readonly id: string;
  readonly name: string;
  readonly detail: string;
  readonly isPrimary?: boolean;
}

interface CalendarChoiceProps {
  readonly calendars: readonly OfferedCalendar[];
  /**
   * May match no entry, for instance '' before a first choice; then none is marked.
   */
  readonly chosenId: string;
  readonly onChoose: (id: string) => void;
}

/** The calendars of an account, of which one mirrors the todos. Nothing while none is known. */
export function CalendarChoice({ calendars, chosenId, onChoose }: CalendarChoiceProps) {
  // Returns before the section, so that no heading stands over an empty list.
  if (calendars.length === 0) return null;
  return (
    <section>
      <SettingsSectionLabel>选择日历</SettingsSectionLabel>
      <Stack spacing="8px" sx={{ marginTop: '12px' }}>
        {calendars.map(({ id, name, detail, isPrimary }) => (
          <ButtonBase
            key={id}
            aria-pressed={id === chosenId}
            onClick={() => onChoose(id)}
            sx={[choiceFrameSx(id === chosenId), { gap: '12px', padding: '10px 16px', textAlign: 'left' }]}
          >
            <Box sx={{ flex: 1, minWidth: 0, overflowWrap: 'anywhere' }}>
              <CardTitle component="div">
                {name}
                {isPrimary && <Chip label="主日历" size="small" sx={{ height: '20px', marginLeft: '8px' }} />}
              </CardTitle>
              <Caption component="div">{detail}</Caption>
            </Box>
            {id === chosenId && <SuccessIcon color="primary" sx={{ fontSize: '20px' }} />}
          </ButtonBase>
        ))}
      </Stack>
    </section>
  );
}
