import Box from '@mui/material/Box';
import Divider from '@mui/material/Divider';
import InputBase from '@mui/material/InputBase';
import useMediaQuery from '@mui/material/useMediaQuery';
import { useRef, useState } from 'react';
import { useStore } from 'zustand';
import { translate } from '../../i18n/translate';
import { CompactIconButton } from '../../ui/CompactIconButton';
import { ExportMenu } from '../export/ExportMenu';
import type { NoteEditing } from '../note/NoteEditing';
import { useWidth } from '../toolbar/useWidth';
import { ActionRow } from './ActionRow';
import { ChevronUpIcon } from './headerIcons';
import { listNoteActions, type NoteActionsInput } from './noteActions';
import { SaveStatus } from './SaveStatus';
import { TagsButton } from './TagsButton';
import { visibleActionCount } from './visibleActionCount';

interface NoteHeaderProps extends Omit<NoteActionsInput, 'isExportOpen' | 'onExport'> {
  readonly editing: NoteEditing;
  readonly onCollapse: () => void;
}

/** The title and the tags of a note, whether it is saved, and what can be done with it. */
export function NoteHeader({ editing, onCollapse, ...input }: NoteHeaderProps) {
  const noteId = useStore(editing.store, (state) => state.noteId);
  const title = useStore(editing.store, (state) => state.title);
  const isCompact = useMediaQuery('(max-width: 1180px)');
  const row = useRef<HTMLDivElement>(null);
  const tags = useRef<HTMLDivElement>(null);
  const width = useWidth(row);
  const tagsWidth = useWidth(tags);
  const isWhiteboard = useStore(editing.store, (state) => state.noteType === 'whiteboard');
  const [exportAnchor, setExportAnchor] = useState<HTMLElement | null>(null);
  const actions = listNoteActions({
    ...input,
    isExportOpen: exportAnchor !== null,
    onExport: isWhiteboard ? undefined : setExportAnchor,
  });

  return (
    <Box sx={{ padding: '8px 12px', borderBottom: '1px solid', borderColor: 'divider' }}>
      <Box ref={row} sx={{ display: 'flex', alignItems: 'center' }}>
        <SaveStatus editing={editing} />
        <Divider orientation="vertical" flexItem sx={{ margin: '6px 4px' }} />
        {/* Undo must not bring back the title of another note. */}
        <InputBase
          key={noteId}
          value={title}
          onChange={(event) => editing.edit({ title: event.target.value })}
          placeholder={translate('common.noteTitlePlaceholder')}
          inputProps={{ 'aria-label': translate('common.noteTitlePlaceholder') }}
          sx={{ flex: 1, minWidth: 120, paddingX: '8px', fontSize: '1.05rem', fontWeight: 600 }}
        />
        {/* In the smallest windows the tags are cut off. What is measured keeps its width. */}
        <Box sx={{ minWidth: 0, display: 'flex', marginX: '4px', overflow: 'hidden' }}>
          <Box ref={tags} sx={{ flexShrink: 0, display: 'flex' }}>
            <TagsButton editing={editing} maxWidth={isCompact ? 112 : 156} />
          </Box>
        </Box>
        {width !== undefined && tagsWidth !== undefined && (
          <ActionRow
            actions={actions}
            visibleCount={visibleActionCount({ width, tagsWidth, actionCount: actions.length })}
          />
        )}
        <CompactIconButton title={translate('notes.collapseToolbar')} onClick={onCollapse}>
          <ChevronUpIcon />
        </CompactIconButton>
      </Box>
      <ExportMenu anchorEl={exportAnchor} onClose={() => setExportAnchor(null)} editing={editing} />
    </Box>
  );
}
