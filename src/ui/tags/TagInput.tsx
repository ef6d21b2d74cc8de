/*
 * Lays out a tag field: chips for the tags, a text input, buttons for plugin commands and for
 * clearing, and the list of suggestions. The state and the rules for names live in `useTagField`;
 * what is typed, pressed, chosen or deleted goes there, and the drawing follows from what it
 * returns. A name still being typed can also be ended from outside, through the handle, on
 * leaving, or in the compact form when the focus goes to another control. `TagCommands` hands its
 * names to `merge`, while the list of suggestions hands them to `add`.
 */
import Box from '@mui/material/Box';
import Chip from '@mui/material/Chip';
import InputBase from '@mui/material/InputBase';
import type { CSSObject } from '@mui/material/styles';
import { type Ref, useId, useImperativeHandle, useState } from 'react';
import { inOneLine } from '../../../common/cutText';
import { ZezarTagIcon } from '../../icons/appIcons';
import { CloseIcon } from '../../icons/controlIcons';
import { useOnLeaving } from '../../store/saving/useOnLeaving';
import { tagColor } from '../../utils/notes/tagColor';
import { CompactIconButton } from '../CompactIconButton';
import { TagCommands } from './TagCommands';
import { suggestionId, TagSuggestions } from './TagSuggestions';
import { useTagField } from './useTagField';
import type { GetTagSuggestions } from './useTagSuggestions';

/**
 * For a parent that ends the editing itself, as `TagPopover` does before it closes.
 */
export interface TagInputHandle {
  /** Ends the name that is being typed. */
  takeTyped(): void;
}

export interface TagInputProps {
  /** Names joined by ",", or a list of them. */
  readonly value?: string | readonly string[];
  /** Told the names joined by ",". */
  readonly onChange?: (tags: string) => void;
  readonly placeholder?: string;
  readonly disabled?: boolean;
  /**
   * With this many tags the input is disabled, yet the chips can still be deleted, which makes
   * room again.
   */
  readonly maxTags?: number;
  readonly showSuggestions?: boolean;
  readonly getSuggestions?: GetTagSuggestions;
  /** What plugin commands are told of the thing that is tagged. */
  readonly noteContent?: string;
  readonly noteId?: number;
  /** One line without a frame, for forms. Going on to another control ends a name too. */
  readonly compact?: boolean;
  /** For a field that no form sends: a name that is being typed counts, too, when the view or the window goes. */
  readonly savesItself?: boolean;
  readonly autoFocus?: boolean;
  readonly ref?: Ref<TagInputHandle>;
}

/** A field for tags: a comma or Enter ends a name. */
export function TagInput({
  value = '',
  onChange,
  placeholder = '添加标签…',
  disabled = false,
  maxTags = 10,
  showSuggestions = true,
  getSuggestions,
  noteContent = '',
  noteId,
  compact = false,
  savesItself = false,
  autoFocus,
  ref,
}: TagInputProps) {
  // The list and its options get their ids from this one, so that the input can point at them
  // while it keeps the focus itself.
  const listId = useId();
  // State rather than a ref, as the floating list needs the element as its anchor and has to be
  // drawn again once it exists.
  const [frame, setFrame] = useState<HTMLElement | null>(null);
  const field = useTagField({ value, onChange, disabled, maxTags, showSuggestions, getSuggestions });
  // `known` is what the list draws, including names chosen since it came, whereas `suggestions`
  // decides whether it is open. The index of the highlighted name must be looked up in `known`,
  // because `TagSuggestions` numbers its options by that list.
  const { tags, isFull, known, highlighted } = field;
  // Without a dependency list the handle is renewed after each drawing, so `takeTyped` sees the
  // current text and not that of the first one.
  useImperativeHandle(ref, () => ({ takeTyped: () => field.add([field.text]) }));
  // Without `savesItself` nothing is added here, and a half-typed name is left to the parent.
  useOnLeaving(() => savesItself && field.add([field.text]));
  const isOpen = field.suggestions.length > 0;
  // Shown once there are tags. A full field invites no further name: with "a,b" and a limit of 2
  // it stays empty.
  const hint = isFull ? '' : '继续添加…';

  return (
    <Box ref={setFrame} sx={{ width: '100%' }}>
      <Box sx={compact ? rowSx : frameSx}>
        <ZezarTagIcon sx={{ flexShrink: 0, fontSize: 16, color: 'text.secondary' }} />
        <Box sx={compact ? scrollingSx : wrappingSx}>
          {tags.map((tag) => (
            <Chip
              key={tag}
              size="small"
              label={inOneLine(tag)}
              onDelete={disabled ? undefined : () => field.remove(tag)}
              sx={chipSx(tag)}
            />
          ))}
          <InputBase
            inputRef={field.input}
            autoFocus={autoFocus}
            value={field.text}
            disabled={disabled || isFull}
            placeholder={tags.length === 0 ? placeholder : hint}
            onChange={(event) => field.type(event.target.value)}
            onKeyDown={field.press}
            onFocus={field.enter}
            onClick={field.showList}
            onBlur={field.leave}
            inputProps={{
              // Escape and a change of the window give the focus to nothing.
              onBlur: ({ relatedTarget }) => compact && relatedTarget && field.add([field.text]),
              'aria-label': '添加标签',
              role: 'combobox',
              'aria-autocomplete': 'list',
              'aria-expanded': isOpen,
              'aria-controls': isOpen ? listId : undefined,
              'aria-activedescendant': highlighted && suggestionId(listId, known.indexOf(highlighted)),
            }}
            sx={{ flex: 1, minWidth: 80, fontSize: '13px', '& input': { padding: '2px 0' } }}
          />
        </Box>
        <TagCommands
          context={{ currentTags: tags, noteContent, noteId }}
          disabled={disabled}
          onTags={field.merge}
        />
        {tags.length > 0 && !disabled && (
          <CompactIconButton title="清空标签" size="sm" onClick={field.clear}>
            <CloseIcon />
          </CompactIconButton>
        )}
      </Box>
      {isOpen && (
        <TagSuggestions
          id={listId}
          names={known}
          chosen={tags}
          highlighted={highlighted}
          anchor={compact ? frame : null}
          onChoose={(name) => field.add([name])}
        />
      )}
    </Box>
  );
}

const rowSx = { display: 'flex', alignItems: 'center', gap: '6px' } as const;

/**
 * The border lights up for the focus anywhere inside, on a button as well as in the input.
 */
const frameSx = {
  ...rowSx,
  padding: '6px 8px',
  border: '1px solid',
  borderColor: 'divider',
  borderRadius: '10px',
  transition: 'border-color 160ms ease',
  '&:focus-within': { borderColor: 'primary.main' },
} as const;

/**
 * `minWidth: 0` lets this part get narrower than its content. Otherwise a long chip would push the
 * buttons out of the frame.
 */
const wrappingSx: CSSObject = { ...rowSx, flex: 1, minWidth: 0, flexWrap: 'wrap' };

/**
 * The children must not shrink, or the chips would be squeezed into the row instead of making it
 * scroll. The scrollbar is hidden to keep the row at one line's height.
 */
const scrollingSx: CSSObject = {
  ...rowSx,
  flex: 1,
  minWidth: 0,
  overflowX: 'auto',
  scrollbarWidth: 'none',
  '& > *': { flexShrink: 0 },
};

/**
 * The background depends on the name alone, so a tag looks the same wherever it stands in the
 * field. A name too long for the row is cut off inside its chip by `maxWidth`.
 */
function chipSx(tag: string): CSSObject {
  // The share is the opacity: 0.75 gives `rgba(255,255,255,0.75)` for the delete icon, which turns
  // fully white under the pointer.
  const white = (share: number) => `rgba(255,255,255,${share})`;
  return {
    maxWidth: '100%',
    color: '#fff',
    // For yellow tags.
    textShadow: '0 0 2px rgba(0,0,0,0.45)',
    fontWeight: 700,
    backgroundColor: tagColor(tag),
    '& .MuiChip-deleteIcon': { color: white(0.75), '&:hover': { color: white(1) } },
  };
}
