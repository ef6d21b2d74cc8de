/*
 * Lays out one card per embedding model and shows the progress of a running reindex below them.
 * The engine's status decides what each card shows, and the cards' clicks go to the engine actions
 * with the model's id. One download or reindex makes all cards busy, but the download itself is
 * handed to the card whose model it belongs to.
 */
import Box from '@mui/material/Box';
import LinearProgress from '@mui/material/LinearProgress';
import Skeleton from '@mui/material/Skeleton';
import { SettingsSectionLabel } from '../shared/SettingsSectionLabel';
import { Caption } from '../shared/texts';
import { EmbeddingModelCard } from './EmbeddingModelCard';
import type { EngineActions } from './useEngineActions';
import type { ShownStatus } from './useEngineStatus';

interface EmbeddingModelsProps {
  readonly status: ShownStatus;
  readonly actions: EngineActions;
}

/** The models that can give the memories their vectors. */
export function EmbeddingModels({ status: { models, download, reindex }, actions }: EmbeddingModelsProps) {
  // Rendered twice while the list of models is empty, so the section has some height before the
  // first status arrives. One element may stand in two places, since React elements are immutable.
  const placeholder = <Skeleton variant="rounded" height={116} sx={{ borderRadius: '12px' }} />;
  // With models a and b and a download for b, card a gets null but is busy, and card b gets the
  // progress and its cancel button. The reindex bar shows 16 of 40 as 40 percent; a total of 0 is
  // divided by 1 and gives 0.
  return (
    <section>
      <SettingsSectionLabel>向量模型</SettingsSectionLabel>
      <Box
        sx={{
          display: 'grid',
          gridTemplateColumns: 'repeat(auto-fit, minmax(220px, 1fr))',
          gap: '12px',
          marginTop: '12px',
        }}
      >
        {models.length === 0 && placeholder}
        {models.length === 0 && placeholder}
        {models.map((model) => (
          <EmbeddingModelCard
            key={model.id}
            model={model}
            download={download?.modelId === model.id ? download : null}
            busy={actions.isDownloading || Boolean(download || reindex)}
            onDownload={() => actions.download(model.id)}
            onCancel={actions.cancelDownload}
            onSwitch={() => actions.switchModel(model.id)}
          />
        ))}
      </Box>
      {reindex && (
        <>
          <LinearProgress
            aria-label="重新整理中"
            variant="determinate"
            value={(reindex.done / Math.max(1, reindex.total)) * 100}
            sx={{ height: '3px', margin: '12px 0 4px' }}
          />
          <Caption sx={{ fontVariantNumeric: 'tabular-nums' }}>
            {`重新整理中 ${reindex.done} / ${reindex.total}`}
          </Caption>
        </>
      )}
    </section>
  );
}
