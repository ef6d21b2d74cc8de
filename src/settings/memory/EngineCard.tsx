/*
 * Shows the engine's state in a header with a matching button, and below it either a message or
 * the figures. The state steers everything: ready offers organising, failed offers a retry
 * together with the error, and restart shows a hint alone. The remaining states show the figures
 * as placeholders while the model loads. The chosen layer passes through to the filter and back to
 * the owner by callback.
 */
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import Skeleton from '@mui/material/Skeleton';
import Typography from '@mui/material/Typography';
import type { MemoryStats } from '../../../common/types/ai/memory';
import { ActionButton } from '../shared/ActionButton';
import { SettingsCard } from '../shared/SettingsCard';
import { Caption } from '../shared/texts';
import { lastOrganised } from './lastOrganised';
import type { LayerChoice } from './layers';
import { MemoryActivityGrid } from './MemoryActivityGrid';
import { MemoryEngineStatusBadge } from './MemoryEngineStatusBadge';
import { MemoryLayerFilter } from './MemoryLayerFilter';
import type { EngineActions } from './useEngineActions';
import type { ShownStatus } from './useEngineStatus';

interface EngineCardProps {
  readonly status: ShownStatus;
  /**
   * Null while there are no figures, which can also be so when the engine is ready. The count then
   * shows a dash, the layers count 0 and the activity grid stays pale.
   */
  readonly stats: MemoryStats | null;
  readonly actions: EngineActions;
  /**
   * Owned by the caller, since the choice also concerns the memories shown outside this card.
   */
  readonly filter: LayerChoice;
  readonly onFilter: (choice: LayerChoice) => void;
}

/** Whether the memory engine runs, and how much it holds. */
export function EngineCard(props: EngineCardProps) {
  // Kept whole, because the figures below take the same props.
  const { status, actions } = props;
  const { state } = status;
  // The header has a fixed minimum height, so the card doesn't jump when a button comes or goes
  // with the state. Both buttons are disabled while their own action runs, which keeps a second
  // click from starting it again.
  return (
    <SettingsCard sx={{ display: 'flex', flexDirection: 'column', gap: '14px' }}>
      <Box sx={{ display: 'flex', alignItems: 'center', justifyContent: 'space-between', minHeight: '30px' }}>
        <MemoryEngineStatusBadge state={state} />
        {state === 'ready' && (
          <Button size="small" disabled={actions.isOrganising} onClick={actions.organise}>
            {actions.isOrganising ? '整理中…' : '立即整理'}
          </Button>
        )}
        {state === 'failed' && (
          <ActionButton disabled={actions.isRetrying} onClick={actions.retry}>
            {actions.isRetrying ? '重试中…' : '重试'}
          </ActionButton>
        )}
      </Box>
      {state === 'restart' && <Typography sx={{ fontSize: '13px' }}>重启 Zezar 后生效</Typography>}
      {state === 'failed' && (
        <Typography color="error" sx={{ fontSize: '13px', overflowWrap: 'anywhere' }}>
          {status.error || '未知错误'}
        </Typography>
      )}
      {state !== 'restart' && state !== 'failed' && <Figures {...props} />}
    </SettingsCard>
  );
}

/**
 * Rendered for every state except restart and failed, so here anything but ready means that the
 * engine is still starting.
 */
function Figures({ status, stats, filter, onFilter }: EngineCardProps) {
  // Goes by the engine's state and not by the stats: figures that are already there stay hidden
  // behind placeholders until the engine is ready.
  const isReady = status.state === 'ready';
  // The count falls back with ??, so a real 0 is shown as 0 and just a missing figure becomes the
  // dash. The time since the last organising is worked out at render, so its text moves on with
  // the next render and not by a timer. While loading, the grid plays its wave and a flat skeleton
  // takes the place of the filter.
  return (
    <>
      <Box sx={{ display: 'flex', alignItems: 'center', gap: '24px' }}>
        <Box sx={{ flex: 'none' }}>
          <Box sx={{ display: 'flex', alignItems: 'baseline', gap: '6px' }}>
            <Typography sx={{ fontSize: '34px', fontWeight: 650, fontVariantNumeric: 'tabular-nums' }}>
              {isReady ? (stats?.active ?? '—') : <Skeleton width={56} />}
            </Typography>
            <Typography color="textSecondary" sx={{ fontSize: '13px' }}>
              条记忆
            </Typography>
          </Box>
          <Caption>{isReady ? lastOrganised(status.lastIndexedAt, Date.now()) : '正在加载模型'}</Caption>
        </Box>
        <MemoryActivityGrid activity={stats?.activity} loading={!isReady} />
      </Box>
      {isReady ? (
        <MemoryLayerFilter
          layers={stats?.by_layer}
          total={stats?.active ?? 0}
          value={filter}
          onChange={onFilter}
        />
      ) : (
        <Skeleton variant="rounded" height={8} />
      )}
    </>
  );
}
