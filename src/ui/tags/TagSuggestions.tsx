/*
 * Draws suggested tag names as a listbox of chips, either in the page below the field or floating
 * under an anchor. It holds no state: `TagInput` passes the names, the chosen ones and the
 * highlighted one, and hears of a choice through `onChoose`. The focus stays in the input
 * throughout, so the highlight is only drawn here, and the input refers to it by `suggestionId`.
 */
import Box from '@mui/material/Box';
import Chip from '@mui/material/Chip';
import Popper from '@mui/material/Popper';
import { alpha, type CSSObject, type Theme } from '@mui/material/styles';
import { inOneLine } from '../../../common/cutText';
import { glassSx } from '../../theme/glass';
import { thinScrollbarSx } from '../styles/scrollbars';

interface TagSuggestionsProps {
  readonly id: string;
  readonly names: readonly string[];
  /** Those that were chosen since the list came. They keep their places, as one chooses several in a row. */
  readonly chosen: readonly string[];
  /**
   * Undefined while no name is picked out by the keyboard; no option then counts as selected.
   */
  readonly highlighted: string | undefined;
  /** The field below which they float. Without it they stand in the page. */
  readonly anchor: HTMLElement | null;
  readonly onChoose: (name: string) => void;
}

/**
 * Shared with `TagInput`, whose `aria-activedescendant` must match the option's id exactly: list
 * "t" and index 2 give "t-2".
 */
export const suggestionId = (listId: string, index: number) => `${listId}-${index}`;

/**
 * A name is chosen when the mouse goes down, not at the click. The same event then bubbles to the
 * listbox, which prevents the default and so keeps the focus in the input. Chosen names stay as
 * disabled chips, so the others don't move under the pointer.
 */
export function TagSuggestions(props: TagSuggestionsProps) {
  const { id, names, chosen, highlighted, anchor, onChoose } = props;
  const list = (
    <>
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
    </>
  );
  // A compact field also passes null until its frame element is known.
  if (!anchor) return <Box sx={{ paddingTop: '10px' }}>{list}</Box>;
  return (
    <Popper
      open
      anchorEl={anchor}
      placement="bottom-start"
      modifiers={[
        { name: 'offset', options: { offset: [0, 4] } },
        // Above the field rather than over a dialog's buttons.
        { name: 'flip', options: { altBoundary: true } },
      ]}
      style={{ width: anchor.offsetWidth }}
      sx={floatingSx}
    >
      {list}
    </Popper>
  );
}

/**
 * The list is drawn at the end of the body, outside the field's dialog. With a dialog's own
 * z-index it lies above one that was opened before it.
 */
function floatingSx(theme: Theme): CSSObject {
  return {
    ...glassSx(theme, 'popover', { radius: 12 }),
    ...thinScrollbarSx,
    zIndex: theme.zIndex.modal,
    maxHeight: '180px',
    padding: '10px',
  };
}

/**
 * The highlight is more than a background, as the pointer may rest on another chip: the coloured
 * border tells the keyboard's choice from the hovered one.
 */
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
