/*
 * Lists the matching settings below the search field, with a line above them that gives their
 * number or says that there are none. It holds no state: the owner passes the results and the
 * active entry, and hears which row the pointer moves over and which one is clicked. The rows take
 * their ids from resultId, which the field uses as well to name the active row to screen readers.
 */
import ListItemButton from '@mui/material/ListItemButton';
import Paper from '@mui/material/Paper';
import type { CSSObject, Theme } from '@mui/material/styles';
import Typography from '@mui/material/Typography';
import { roundCorners } from '../../theme/glass';
import { thinScrollbarSx } from '../../ui/styles/scrollbars';
import type { SearchEntry } from './searchSettings';
import { resultId } from './useSearchBox';

export const RESULTS_ID = 'settings-search-results';

interface SearchResultsProps {
  readonly results: readonly SearchEntry[];
  /**
   * Compared by identity, so it must be the very object from results for its row to be marked.
   */
  readonly active?: SearchEntry;
  readonly onPoint: (index: number) => void;
  readonly onPick: (entry: SearchEntry) => void;
}

/** The list below the search field. The focus stays in the field. */
export function SearchResults({ results, active, onPoint, onPick }: SearchResultsProps) {
  // Preventing the default of a mouse press keeps the focus in the field, so no blur comes between
  // press and click. The negative tab indexes keep the Tab key from stopping at the list or its
  // rows. Below each label, a group and category of the same name appear once, and empty ones are
  // left out.
  return (
    <Paper
      elevation={2}
      tabIndex={-1}
      onMouseDown={(event) => event.preventDefault()}
      sx={[thinScrollbarSx, listSx]}
    >
      <Typography
        role="status"
        component="div"
        variant="caption"
        color="textSecondary"
        sx={{ padding: '6px 12px' }}
      >
        {results.length > 0 ? `${results.length} 个相关设置` : '没有找到相关设置，试试其他关键词'}
      </Typography>
      <div role="listbox" id={RESULTS_ID} aria-label="设置搜索结果">
        {results.map((entry, index) => (
          <ListItemButton
            key={entry.id}
            id={resultId(entry)}
            role="option"
            tabIndex={-1}
            selected={entry === active}
            aria-selected={entry === active}
            // Not on entering: the arrow keys scroll rows under a pointer that rests.
            onMouseMove={() => onPoint(index)}
            onClick={() => onPick(entry)}
            sx={{ display: 'block', margin: 0, padding: '6px 12px' }}
          >
            <Typography sx={{ fontSize: '14px', fontWeight: 500 }}>{entry.label}</Typography>
            <Typography component="div" variant="caption" color="textSecondary">
              {[...new Set([entry.group, entry.category])].filter(Boolean).join(' / ')}
            </Typography>
          </ListItemButton>
        ))}
      </div>
    </Paper>
  );
}

/**
 * Hangs 6px below the positioned ancestor and spans its width. The open bottom lets the height
 * follow the rows up to the smaller limit: 385px in a window 700px high, 420px from about 764px
 * on. Removing the background image drops the tint that Paper adds in dark mode.
 */
function listSx({ palette, zIndex }: Theme): CSSObject {
  return {
    position: 'absolute',
    inset: 'calc(100% + 6px) 0 auto',
    zIndex: zIndex.appBar,
    boxSizing: 'border-box',
    maxHeight: 'min(420px, 55vh)',
    padding: '6px',
    overflowY: 'auto',
    border: `1px solid ${palette.divider}`,
    ...roundCorners(12),
    backgroundColor: palette.background.paper,
    backgroundImage: 'none',
  };
}
