/*
 * Shows what the AI has found for a note as rows, and hands over to the note what the user clicks.
 * The suggestions come in from outside together with `change`, which alters them, while the note's
 * own title and tags are read live from the editing store. A row therefore vanishes as soon as the
 * note has what it offers, whether that was adopted or typed by hand. Adopting edits the note
 * first and then takes the suggestion back.
 */
import Box from '@mui/material/Box';
import Chip from '@mui/material/Chip';
import { alpha, type CSSObject, type Theme } from '@mui/material/styles';
import type { ReactNode } from 'react';
import { useStore } from 'zustand';
import { ZezarSparkleIcon } from '../../icons/appIcons';
import { CloseIcon } from '../../icons/controlIcons';
import { CompactIconButton } from '../../ui/CompactIconButton';
import { joinTags, parseTags } from '../../utils/notes/tags';
import type { NoteEditing } from '../note/NoteEditing';
import type { AiSuggestions } from './useAiSuggestions';

interface AiSuggestionRowsProps {
  readonly editing: NoteEditing;
  readonly suggestions: AiSuggestions;
}

/** Offers the title and the tags that the AI has found. Nothing gets into the note without a click. */
export function AiSuggestionRows({ editing, suggestions }: AiSuggestionRowsProps) {
  const { title, tags = [], state, change } = suggestions;
  // Selecting a yes or no keeps typing in the title from rendering the rows anew with each letter.
  const hasTitle = useStore(editing.store, (note) => note.title.trim() !== '');
  // The tags are parsed outside the selector, so the store compares strings and not a new list
  // each time.
  const ownTags = parseTags(useStore(editing.store, (note) => note.tags));
  // With `Work` in the note, a suggested `work` is left out.
  const newTags = tags.filter((tag) => !ownTags.some((own) => own.toLowerCase() === tag.toLowerCase()));

  const adoptTitle = () => {
    editing.edit({ title });
    // Otherwise the row would come back once the user empties the title.
    change({ title: undefined });
  };
  const adoptTag = (tag: string) => {
    editing.edit({ tags: joinTags([...ownTags, tag]) });
    // Filters the full list, not the visible one: a tag hidden because the note has it stays, and
    // is offered again if the note loses it.
    change({ tags: tags.filter((other) => other !== tag) });
  };

  return (
    <>
      {state?.loading && <Row label="AI 正在整理标题与标签…" />}
      {state?.error && (
        <Row label={`AI 整理失败：${state.error}`} onClose={() => change({ state: undefined })} />
      )}
      {title && !hasTitle && (
        <Row label="AI 建议标题" onClose={() => change({ title: undefined })}>
          <Box component="span" sx={{ color: 'text.primary', fontWeight: 600 }}>
            {title}
          </Box>
          <Chip size="small" color="primary" label="采纳" onClick={adoptTitle} />
        </Row>
      )}
      {newTags.length > 0 && (
        <Row label="AI 建议标签">
          {newTags.map((tag) => (
            <Chip
              key={tag}
              size="small"
              variant="outlined"
              label={`+ ${tag}`}
              onClick={() => adoptTag(tag)}
            />
          ))}
        </Row>
      )}
    </>
  );
}

interface RowProps {
  readonly label: string;
  /**
   * Without it the row has no button to close it, as with the loading row and the tags.
   */
  readonly onClose?: () => void;
  readonly children?: ReactNode;
}

function Row({ label, onClose, children }: RowProps) {
  return (
    <Box sx={rowSx}>
      <ZezarSparkleIcon sx={{ fontSize: 15, color: 'iconAccent' }} />
      <Box
        sx={{ flex: 1, minWidth: 0, display: 'flex', flexWrap: 'wrap', alignItems: 'center', gap: '4px 8px' }}
      >
        <span>{label}</span>
        {children}
      </Box>
      {onClose && (
        <CompactIconButton title="关闭" size="sm" onClick={onClose}>
          <CloseIcon />
        </CompactIconButton>
      )}
    </Box>
  );
}

function rowSx({ palette }: Theme): CSSObject {
  return {
    flexShrink: 0,
    display: 'flex',
    alignItems: 'center',
    gap: '8px',
    minHeight: 34,
    padding: '4px 14px 4px 20px',
    fontSize: '12.5px',
    overflowWrap: 'anywhere',
    color: palette.text.secondary,
    backgroundColor: alpha(palette.primary.main, 0.04),
    borderBottom: `1px solid ${palette.divider}`,
  };
}
