/*
 * Edits the query and starts the search, while all state stays in the `search` it is given. Typing
 * does not touch the results, so those of the last search stay until the next Enter. Emptying the
 * field, by hand or with the button, drops them at once.
 */
import CircularProgress from '@mui/material/CircularProgress';
import InputAdornment from '@mui/material/InputAdornment';
import TextField from '@mui/material/TextField';
import { CloseIcon } from '../../../icons/controlIcons';
import { SearchIcon } from '../../../icons/listIcons';
import { CompactIconButton } from '../../../ui/CompactIconButton';
import { isImeComposing } from '../../../utils/dom/isImeComposing';
import type { MemorySearch } from './useMemorySearch';

/** Searches on Enter only: each search has the model read the query. */
export function MemorySearchField({ search }: { readonly search: MemorySearch }) {
  return (
    <TextField
      size="small"
      fullWidth
      placeholder="搜索记忆"
      value={search.query}
      onChange={(event) => search.changeQuery(event.target.value)}
      slotProps={{
        htmlInput: { 'aria-label': '搜索记忆', spellCheck: false },
        input: {
          // With an input method, Enter may just confirm the characters being composed, and must
          // not search for half a word. A query of blanks is left to `run`, which then clears the
          // results.
          onKeyDown: (event) => {
            if (event.key === 'Enter' && !isImeComposing(event)) void search.run();
          },
          startAdornment: (
            <InputAdornment position="start">
              {search.isSearching ? <CircularProgress size={18} /> : <SearchIcon sx={{ fontSize: '18px' }} />}
            </InputAdornment>
          ),
          endAdornment: search.query !== '' && (
            <CompactIconButton title="清除搜索" onClick={() => search.changeQuery('')}>
              <CloseIcon />
            </CompactIconButton>
          ),
        },
      }}
    />
  );
}
