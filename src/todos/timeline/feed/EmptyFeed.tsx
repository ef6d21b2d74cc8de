/*
 * Fills the feed's place when there are no records to show. The filter decides between two cases:
 * an active one gets a hint and a button that resets it, otherwise the text invites the user to
 * write a first line below.
 */
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import { ZezarTimelineIcon } from '../../../icons/appIcons';
import { useStore } from '../../../store/useStore';
import { isFilterActive } from '../model/filterItems';

export function EmptyFeed() {
  // Selects the boolean and not the filter itself, so a filter change that leaves it active needs
  // no new render.
  const isFiltered = useStore((state) => isFilterActive(state.timelineFilter));
  const resetFilter = useStore((state) => state.resetTimelineFilter);
  return (
    <Box
      role="status"
      sx={{ display: 'grid', justifyItems: 'center', gap: '8px', margin: 'auto', textAlign: 'center' }}
    >
      <ZezarTimelineIcon sx={{ fontSize: '40px', color: 'text.disabled' }} />
      <Box sx={{ fontSize: '15px', fontWeight: 600 }}>没有匹配的时间轴记录</Box>
      <Box sx={{ fontSize: '13px', color: 'text.secondary' }}>
        {isFiltered ? '清空筛选后可以查看完整时间轴。' : '从底部输入一句话，开始记录这一刻。'}
      </Box>
      {isFiltered && (
        <Button variant="outlined" size="small" onClick={resetFilter} sx={{ marginTop: '6px' }}>
          清空筛选
        </Button>
      )}
    </Box>
  );
}
