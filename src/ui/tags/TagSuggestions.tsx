import Box from '@mui/material/Box';
import Chip from '@mui/material/Chip';
import { alpha, type CSSObject, type Theme } from '@mui/material/styles';
import { inOneLine } from '../../../common/cutText';
import { glassSx } from '../../theme/glass';
import { thinScrollbarSx } from '../styles/scrollbars';

interface TagSuggestionsProps {
  readonly id: string;
  readonly names: readonly string[];
  /** Those that were chosen since the list came. They keep their places, as one chooses several in a row. */
  readonly chosen: readonly string[];
  readonly highlighted: string | undefined;
  /** Lies over what is below the field. */
  readonly isFloating: boolean;
  readonly onChoose: (name: string) => void;
}

export const suggestionId = (listId: string, index: number) => `${listId}-${index}`;

export function TagSuggestions(props: TagSuggestionsProps) {
  const { id, names, chosen, highlighted, isFloating, onChoose } = props;
  return (
    <Box sx={isFloating ? floatingSx : { paddingTop: '10px' }}>
      <Box sx={{ marginBottom: '6px', fontSize: '12px', color: 'text.secondary' }}>建议标签</Box>
      <Box
        id={id}
        role="listbox"
        aria-label="建议标签"
        onMouseDown={(event) => event.preventDefault()} // the field keeps the focus
        sx={{ display: 'flex', flexWrap: 'wrap', gap: '6px' }}
      >
        {names.map((name, index) => (
          <Chip
            key={name}
            id={suggestionId(id, index)}
            role="option"
            aria-selected={name === highlighted}
            disabled={chosen.includes(name)}
            size="small"
            variant="outlined"
            label={inOneLine(name)}
            onMouseDown={() => onChoose(name)}
            sx={(theme) => chipSx(theme, name === highlighted)}
          />
        ))}
      </Box>
    </Box>
  );
}

function floatingSx(theme: Theme): CSSObject {
  return {
    ...glassSx(theme, 'popover', { radius: 12 }),
    ...thinScrollbarSx,
    position: 'absolute',
    top: '100%',
    left: 0,
    right: 0,
    zIndex: theme.zIndex.modal,
    maxHeight: '180px',
    marginTop: '4px',
    padding: '10px',
  };
}

function chipSx({ palette }: Theme, isHighlighted: boolean): CSSObject {
  return {
    cursor: 'pointer',
    borderStyle: 'dashed',
    '&:hover': { backgroundColor: palette.action.hover },
    ...(isHighlighted && {
      borderColor: palette.primary.main,
      backgroundColor: alpha(palette.primary.main, 0.12),
    }),
  };
}
