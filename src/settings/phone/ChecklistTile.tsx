/*
 * Draws one part of the phone setup as a tile that can be ticked. The parent owns the choice, and
 * the tile reports a click through `onFlip`. What the core tells of the part decides whether it
 * can be ticked and whether the hint or a reason stands below the title.
 */
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import ButtonBase from '@mui/material/ButtonBase';
import Checkbox from '@mui/material/Checkbox';
import type { ConnectOptions, ConnectPart } from '../../../common/types/sync/phoneConnect';
import { useStore } from '../../store/useStore';
import { choiceFrameSx } from '../shared/choiceFrameSx';
import { Caption, CardTitle } from '../shared/texts';
import type { ChecklistItem } from './setupChecklist';

/**
 * Passed as it is to the store, so it has to change if the settings tabs are renumbered.
 */
const CLOUD_SYNC_TAB = 6;

interface ChecklistTileProps {
  readonly item: ChecklistItem;
  /** Absent until the core has told. */
  readonly option?: ConnectOptions[ConnectPart];
  readonly isChosen: boolean;
  readonly onFlip: () => void;
}

/**
 * Grows to fill the tile; where the button for cloud sync doesn't fit beside it, that wraps onto
 * the next line.
 */
const CHOICE = {
  flex: '1 1 150px',
  justifyContent: 'flex-start',
  gap: '10px',
  padding: '10px 12px',
  borderRadius: 'inherit',
};

export function ChecklistTile({ item, option, isChosen, onFlip }: ChecklistTileProps) {
  const openTab = useStore((state) => state.setSettingsTabValue);
  // False also while `option` is absent. The button to cloud sync tests for `=== false` instead,
  // so it does not flash up while the core is still being asked. `Boolean()` narrows no type,
  // hence the repeated `option?.available` before the name is read. The outer ButtonBase carries
  // the role and the keyboard, and the Checkbox in it is inert, so one click can't count twice.
  const isAvailable = Boolean(option?.available);
  return (
    <Box sx={[choiceFrameSx(isChosen), { display: 'flex', flexWrap: 'wrap', alignItems: 'center' }]}>
      <ButtonBase
        component="div"
        role="checkbox"
        aria-checked={isChosen}
        disabled={!isAvailable}
        onClick={onFlip}
        sx={[CHOICE, { opacity: isAvailable ? 1 : 0.6 }]}
      >
        <Checkbox
          inert
          size="small"
          checked={isChosen}
          disabled={!isAvailable}
          aria-hidden
          sx={{ padding: 0 }}
        />
        <Box sx={{ minWidth: 0, overflowWrap: 'anywhere' }}>
          <CardTitle sx={{ display: 'flex', flexWrap: 'wrap', alignItems: 'baseline', columnGap: '8px' }}>
            {item.title}
            {option?.available && (
              <Caption component="span">{'username' in option ? option.username : option.label}</Caption>
            )}
          </CardTitle>
          <Caption component="p">{option?.available ? item.hint : (option?.reason ?? '正在检查…')}</Caption>
        </Box>
      </ButtonBase>
      {item.id === 'sync' && option?.available === false && (
        <Button size="small" onClick={() => openTab(CLOUD_SYNC_TAB)} sx={{ margin: '8px' }}>
          去设置云同步
        </Button>
      )}
    </Box>
  );
}
