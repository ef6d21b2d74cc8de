/*
 * Draws a group of small chips that serve as a single or a multiple choice, depending on what the
 * caller passes as `chosen` and does on a press.
 */
import Box from '@mui/material/Box';
import Chip from '@mui/material/Chip';

interface ChoiceChipsProps<Key> {
  /** The accessible name of the group. */
  readonly label: string;
  readonly options: readonly { readonly value: Key; readonly label: string }[];
  /**
   * Plain strings rather than `Key`: an entry that matches no option simply lights no chip.
   */
  readonly chosen: readonly string[];
  /**
   * Called for chosen chips too, so the caller decides whether a second press clears the choice.
   */
  readonly onPress: (key: Key) => void;
}

export function ChoiceChips<Key extends string>({ label, options, chosen, onPress }: ChoiceChipsProps<Key>) {
  return (
    <Box role="group" aria-label={label} sx={{ display: 'flex', flexWrap: 'wrap', gap: '6px' }}>
      {options.map((option) => {
        const isChosen = chosen.includes(option.value);
        return (
          <Chip
            key={option.value}
            size="small"
            label={option.label}
            color={isChosen ? 'primary' : 'default'}
            aria-pressed={isChosen}
            onClick={() => onPress(option.value)}
            sx={{ fontWeight: isChosen ? 700 : 400 }}
          />
        );
      })}
    </Box>
  );
}
