import Box from '@mui/material/Box';
import Chip from '@mui/material/Chip';
import { alpha, type CSSObject, type Theme } from '@mui/material/styles';
import { inOneLine } from '../../../common/cutText';
import { glassSx } from '../../theme/glass';
import { thinScrollbarSx } from '../styles/scrollbars';

interface TagSuggestionsProps {
  readonly id: string;
  readonly names: readonly string[];
  /** Its index, -1 for none. */
  readonly highlighted: number;
  /** Lies over what is below the field. */
  readonly isFloating: boolean;
  readonly onChoose: (name: string) => void;
}

export const suggestionId = (listId: string, index: number) => `${listId}-${index}`;

export function TagSuggestions({ id, names, highlighted, isFloating, onChoose }: TagSuggestionsProps) {
  return (
    <Box sx={isFloating ? floatingSx : { paddingTop: '10px' }}>
      <Box sx={{ marginBottom: '6px', fontSize: '12px', color: 'text.secondary' }}>建议标签</Box>
      <Box
        id={id}
        role="listbox"
        aria-label="建议标签"
        sx={{ display: 'flex', flexWrap: 'wrap', gap: '6px' }}
      >
        {names.map((name, index) => (
          <Chip
            key={name}
            id={suggestionId(id, index)}
            role="option"
            aria-selected={index === highlighted}
            size="small"
            variant="outlined"
            label={inOneLine(name)}
            onMouseDown={(event) => {
              event.preventDefault(); // the field keeps the focus
              onChoose(name);
            }}
            sx={(theme) => chipSx(theme, index === highlighted)}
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
