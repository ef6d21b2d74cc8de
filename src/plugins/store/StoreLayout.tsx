/*
 * Stacks a bar, an optional status and a scrolling area in the full height. The search text lives
 * in the shared store, so the screens that use this layout share it.
 */
import Box from '@mui/material/Box';
import type { ReactNode } from 'react';
import { useStore } from '../../store/useStore';
import { SearchField } from '../../ui/SearchField';
import { thinScrollbarSx } from '../../ui/styles/scrollbars';

interface StoreLayoutProps {
  readonly searchLabel: string;
  /** Beside the search field. */
  readonly buttons: ReactNode;
  /** Between the bar and what scrolls. */
  readonly status?: ReactNode;
  readonly children: ReactNode;
}

/** The bar of the store, and the content that scrolls below it. */
export function StoreLayout({ searchLabel, buttons, status, children }: StoreLayoutProps) {
  const search = useStore((state) => state.pluginStoreFilters.search);
  const setSearch = useStore((state) => state.setPluginStoreSearch);
  // Without `minHeight: 0` the lower box couldn't get smaller than its content, and wouldn't
  // scroll.
  return (
    <Box sx={{ display: 'flex', flexDirection: 'column', height: '100%' }}>
      <Box sx={barSx}>
        <SearchField label={searchLabel} value={search} onChange={setSearch} />
        {buttons}
      </Box>
      {status}
      <Box sx={{ ...thinScrollbarSx, flex: 1, minHeight: 0, marginRight: '-14px', padding: '0 8px 24px 0' }}>
        {children}
      </Box>
    </Box>
  );
}

/**
 * The progress line of the plugins relies on this margin: 16 - 9 + 2 + 7 is 16px again.
 */
const barSx = { display: 'flex', alignItems: 'center', gap: '8px', marginBottom: '16px' } as const;
