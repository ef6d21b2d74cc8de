/*
 * Shows either the memories of the chosen layer or the results of a search, in the same list. The
 * data and the search are owned by the tab above; held here is just which memory is being edited.
 * Changes go through useMemoryChanges, which asks the engine and then brings both list and results
 * up to date.
 */
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import Typography from '@mui/material/Typography';
import { useState } from 'react';
import type { MemoryItem, MemoryStats } from '../../../../common/types/ai/memory';
import { SettingsSectionLabel } from '../../shared/SettingsSectionLabel';
import { type LayerChoice, layerLabel } from '../layers';
import { EditMemoryDialog } from './EditMemoryDialog';
import { MemoryList } from './MemoryList';
import { MemorySearchField } from './MemorySearchField';
import { type BrowserSurroundings, useMemoryChanges } from './useMemoryChanges';

/**
 * `memories` has to be filtered already: `filter` merely picks the heading here, and "all" has no
 * label, so it falls back to 记忆.
 */
interface MemoryBrowserProps extends BrowserSurroundings {
  readonly filter: LayerChoice;
  readonly stats: MemoryStats | null;
  readonly memories: readonly MemoryItem[];
}

/** What the assistant remembers, to read, search, correct and delete. */
export function MemoryBrowser(props: MemoryBrowserProps) {
  const { filter, stats, memories, search } = props;
  const changes = useMemoryChanges(props);
  const [edited, setEdited] = useState<MemoryItem>();
  // Null means no search, an empty array a search that found nothing. With `||` in place of `??`
  // the behaviour would be the same today, but the text for an empty list below depends on that
  // difference too.
  const shown = search.results ?? memories;
  return (
    <section>
      <Box sx={{ display: 'flex', alignItems: 'center', gap: '4px', margin: '28px 0 8px' }}>
        <SettingsSectionLabel first>{layerLabel(filter) ?? '记忆'}</SettingsSectionLabel>
        <Button
          size="small"
          disabled={changes.isCleaning}
          onClick={changes.cleanUp}
          sx={{ marginLeft: 'auto' }}
        >
          {changes.isCleaning ? '清理中…' : '清理过期'}
        </Button>
        <Button size="small" color="error" disabled={!stats?.active} onClick={changes.clearAll}>
          清空
        </Button>
      </Box>
      <MemorySearchField search={search} />
      <MemoryList memories={shown} onEdit={setEdited} onDelete={({ id }) => changes.remove(id)} />
      {shown.length === 0 && (
        <Typography color="textSecondary" sx={{ paddingY: '32px', fontSize: '14px', textAlign: 'center' }}>
          {search.results ? '没有找到相关记忆' : '还没有记忆'}
        </Typography>
      )}
      {edited && (
        <EditMemoryDialog
          content={edited.content}
          onSave={(content) => changes.reword(edited.id, content)}
          onClose={() => setEdited(undefined)}
        />
      )}
    </section>
  );
}
