/*
 * Joins the search field and its list of results into one combobox. useSearchBox holds the query,
 * the results and the active entry; typing, focus and keys go to it from the field, pointing and
 * picking from the list. The real focus stays in the field, and the active row is only named
 * through its id.
 */
import Box from '@mui/material/Box';
import InputAdornment from '@mui/material/InputAdornment';
import TextField from '@mui/material/TextField';
import { CloseIcon } from '../../icons/controlIcons';
import { SearchIcon } from '../../icons/listIcons';
import { CompactIconButton } from '../../ui/CompactIconButton';
import { RESULTS_ID, SearchResults } from './SearchResults';
import type { SearchEntry } from './searchSettings';
import { resultId, useSearchBox } from './useSearchBox';

export function SettingsSearchBox({ onNavigate }: { readonly onNavigate: (entry: SearchEntry) => void }) {
  // The callback is handed to the hook and not called here, so picking an entry leads to
  // navigation through the hook.
  const box = useSearchBox(onNavigate);
  // The list can be open without an active entry, and then the field names no active row.
  const { query, active, isListShown } = box;
  // React's blur events bubble, so one handler here hears them from the field, the clear button
  // and the list. The relative position is what the list hangs from. The clear button prevents the
  // default of a mouse press to leave the focus in the field, and empties the query the same way
  // typing does.
  return (
    <Box onBlur={box.onBlur} sx={{ position: 'relative', maxWidth: '980px', marginX: 'auto' }}>
      <TextField
        size="small"
        fullWidth
        placeholder="搜索设置…"
        value={query}
        onChange={(event) => box.type(event.target.value)}
        onFocus={box.open}
        sx={{ '& .MuiInputBase-root': { fontSize: '14px' } }}
        slotProps={{
          htmlInput: {
            role: 'combobox',
            'aria-label': '搜索设置',
            'aria-autocomplete': 'list',
            'aria-expanded': isListShown,
            'aria-controls': RESULTS_ID,
            'aria-activedescendant': isListShown && active ? resultId(active) : undefined,
            autoComplete: 'off',
            spellCheck: false,
            onKeyDown: box.onKeyDown,
          },
          input: {
            startAdornment: (
              <InputAdornment position="start">
                <SearchIcon sx={{ fontSize: '18px' }} />
              </InputAdornment>
            ),
            endAdornment: query !== '' && (
              <CompactIconButton
                title="清空设置搜索"
                onMouseDown={(event) => event.preventDefault()}
                onClick={() => box.type('')}
              >
                <CloseIcon />
              </CompactIconButton>
            ),
          },
        }}
      />
      {isListShown && (
        <SearchResults results={box.results} active={active} onPoint={box.setActiveIndex} onPick={box.pick} />
      )}
    </Box>
  );
}
