/*
 * Shows how the memories divide over the layers, as a bar of coloured segments and a row of
 * buttons with counts. Both are built from one list of counted layers, so they agree in order and
 * number. The chosen layer comes from the owner: it fades the other segments and marks its button,
 * and a click just reports the new choice.
 */
import Box from '@mui/material/Box';
import ButtonBase from '@mui/material/ButtonBase';
import type { CSSObject, Theme } from '@mui/material/styles';
import type { MemoryStats } from '../../../common/types/ai/memory';
import { LayerSquare } from './LayerSquare';
import { type LayerChoice, layerColor, MEMORY_LAYER_LABELS } from './layers';

interface MemoryLayerFilterProps {
  /**
   * While missing, or where a layer has no entry, the count is 0; the buttons are there all the
   * same.
   */
  readonly layers?: MemoryStats['by_layer'];
  /**
   * Shown on the button for all layers as given, not added up from the layers.
   */
  readonly total: number;
  readonly value: LayerChoice;
  readonly onChange: (choice: LayerChoice) => void;
}

/** How the memories spread over the layers; a click shows one layer alone. */
export function MemoryLayerFilter({ layers, total, value, onChange }: MemoryLayerFilterProps) {
  const counted = MEMORY_LAYER_LABELS.map(({ id, label }) => ({
    id,
    label,
    count: layers?.[id]?.count ?? 0,
  }));
  // The const assertion keeps 'all' a literal type. As a plain string the id could not be passed
  // to onChange as a LayerChoice.
  const choices = [{ id: 'all', label: '全部', count: total } as const, ...counted];
  // Empty layers are left out of the bar, since the minimum width would give them a visible
  // segment. Counts of 30, 10 and 0 make two segments that share the width about 3 to 1.
  return (
    <div>
      <Box sx={barSx}>
        {counted
          .filter(({ count }) => count > 0)
          .map(({ id, count }) => (
            <Box
              key={id}
              style={{ flexGrow: count, opacity: value === 'all' || value === id ? 1 : 0.25 }}
              sx={(theme) => ({ backgroundColor: layerColor(theme, id) })}
            />
          ))}
      </Box>
      <Box sx={{ display: 'flex', flexWrap: 'wrap', gap: '4px', marginTop: '10px' }}>
        {choices.map(({ id, label, count }) => (
          <ButtonBase key={id} aria-pressed={id === value} onClick={() => onChange(id)} sx={chipSx}>
            {id !== 'all' && <LayerSquare layer={id} />}
            {label} <span>{count}</span>
          </ButtonBase>
        ))}
      </Box>
    </div>
  );
}

/**
 * With a basis of 0 the widths follow the counts alone, and the minimum keeps a tiny layer
 * visible. If no layer has memories, the bar has no children and :empty gives it a neutral fill.
 */
const barSx: CSSObject = {
  display: 'flex',
  gap: '3px',
  height: '8px',
  borderRadius: '4px',
  overflow: 'hidden',
  '&:empty': { backgroundColor: 'action.selected' },
  '& > *': { minWidth: '8px', flexBasis: 0, transition: 'opacity 160ms ease' },
};

/**
 * The pressed look hangs on aria-pressed, so what is seen and what is read out can't drift apart.
 */
function chipSx({ palette }: Theme): CSSObject {
  // The font shorthand has to come before the size and weight, because it resets both.
  return {
    gap: '6px',
    padding: '5px 9px',
    borderRadius: '8px',
    font: 'inherit',
    fontSize: '12px',
    fontVariantNumeric: 'tabular-nums',
    color: palette.text.secondary,
    '&:hover': { backgroundColor: palette.action.hover },
    '&[aria-pressed="true"]': {
      fontWeight: 650,
      color: palette.text.primary,
      backgroundColor: palette.action.selected,
    },
    '&.Mui-focusVisible': { outline: `2px solid ${palette.primary.main}` },
  };
}
