import Alert from '@mui/material/Alert';
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import LinearProgress from '@mui/material/LinearProgress';
import { type ReactNode, useEffect, useLayoutEffect, useRef, useState } from 'react';
import { errorMessage } from '../../common/errorMessage';
import type { CardTarget } from '../../common/types/widgets/desktopCard';
import { useHomeStore } from '../store/home';
import { useStore } from '../store/useStore';
import { useKeptPlace } from '../ui/lists/useKeptPlace';
import { notifyError } from '../ui/notify/notify';
import { scrollbarSx } from '../ui/styles/scrollbars';
import { useEachMinute } from '../utils/hooks/useEachMinute';
import { AiBar } from './AiBar';
import { useHomeCardData } from './data/useHomeCardData';
import { useTodoRefresh } from './data/useTodoRefresh';
import { CardGrid } from './grid/CardGrid';
import { HomeHeader } from './HomeHeader';

/** Where the page leads is for the window to say, which knows its views. */
interface ProfileProps {
  readonly onOpenTarget: (target: CardTarget) => void;
  readonly onEditProfile: () => void;
}

/** The home page: the day in a line, and the cards that the user has arranged. */
export function Profile({ onOpenTarget, onEditProfile }: ProfileProps) {
  const [refreshKey] = useTodoRefresh();
  const data = useHomeCardData({ refreshKey });
  const hasAiBar = useHomeStore((state) => !state.aiBarHidden && !state.aiBarHiddenThisSession);
  const isEmpty = useHomeStore((state) => state.cards.length === 0 && !state.editing);
  const { error } = data;
  useEachMinute();
  useEffect(enterPage, []);
  useEffect(() => {
    if (error) notifyError('加载统计数据失败');
  }, [error]);

  if (data.loading) {
    return (
      <Box sx={{ height: '100%', display: 'grid', placeItems: 'center', padding: '24px' }}>
        <LinearProgress sx={{ width: '100%', maxWidth: '400px' }} />
      </Box>
    );
  }
  return (
    <ScrollArea>
      <Box sx={columnSx}>
        <HomeHeader stats={data.todoStatsDisplay} onEditProfile={onEditProfile} />
        {hasAiBar && <AiBar />}
        {Boolean(error) && <Alert severity="error">加载统计数据失败: {errorMessage(error)}</Alert>}
        {isEmpty ? <NoCards /> : <CardGrid data={data} onOpenTarget={onOpenTarget} />}
      </Box>
    </ScrollArea>
  );
}

function ScrollArea({ children }: { readonly children: ReactNode }) {
  const area = useRef<HTMLDivElement>(null);
  // The cards are measured at the same time. Before they have their height, the page is too short for its place.
  const [isMeasured, setMeasured] = useState(false);
  useLayoutEffect(() => setMeasured(true), []);
  useKeptPlace(area, isMeasured ? 'home' : undefined);
  return (
    <Box ref={area} sx={{ ...scrollbarSx, height: '100%', overflowY: 'auto' }}>
      {children}
    </Box>
  );
}

/** Answers what leaving it does. */
function enterPage(): () => void {
  const { searchQuery, setSearchQuery, loadNotes } = useStore.getState();
  // The cards tell of all notes, not of what a search has found.
  if (searchQuery) {
    setSearchQuery('');
    void loadNotes();
  }
  return () => useHomeStore.getState().setEditing(false);
}

function NoCards() {
  return (
    <Box
      sx={{
        display: 'grid',
        justifyItems: 'center',
        gap: '12px',
        padding: '72px 0',
        color: 'text.secondary',
      }}
    >
      首页还没有卡片
      <Button size="small" variant="outlined" onClick={() => useHomeStore.getState().setEditing(true)}>
        编辑首页
      </Button>
    </Box>
  );
}

const columnSx = {
  display: 'flex',
  flexDirection: 'column',
  gap: '20px',
  maxWidth: 'calc(1320px + 20px + 32px)',
  marginInline: 'auto',
  padding: '28px 20px 16px 32px',
} as const;
