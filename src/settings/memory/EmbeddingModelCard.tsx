/*
 * Shows one embedding model with its state and the action that is possible now. The card passes
 * its props whole to two helpers, one for the state text and one for the button, and both check
 * the download first, then whether the model is active, then whether it is installed. A running
 * download also draws a thin bar along the card's lower edge.
 */
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import LinearProgress from '@mui/material/LinearProgress';
import { MB } from '../../../common/byteSizes';
import type { EmbeddingModel, MemoryEngineStatus } from '../../../common/types/ai/memoryEngine';
import { CheckIcon } from '../../icons/actionIcons';
import { ActionButton } from '../shared/ActionButton';
import { SettingsCard } from '../shared/SettingsCard';
import { Caption, CardTitle } from '../shared/texts';

interface EmbeddingModelCardProps {
  /**
   * Its active, installed and bundled flags drive the card; a bundled model is shown without a
   * size.
   */
  readonly model: EmbeddingModel;
  /** This model's own. */
  readonly download: MemoryEngineStatus['download'];
  /** Some model is being downloaded or applied. */
  readonly busy: boolean;
  readonly onDownload: () => void;
  readonly onCancel: () => void;
  readonly onSwitch: () => void;
}

export function EmbeddingModelCard(props: EmbeddingModelCardProps) {
  const { model, download } = props;
  // The bar's divisor is at least 1, so a total of 0 can't yield NaN. For example, 30 loaded of
  // 120 gives 25, while 120 of 120 gives 100 and is held at 99.
  return (
    <SettingsCard
      role="group"
      aria-label={model.label}
      sx={[{ position: 'relative', overflow: 'hidden' }, model.active && { borderColor: 'primary.main' }]}
    >
      <CardTitle sx={{ display: 'flex', alignItems: 'center', gap: '6px' }}>
        {model.label}
        {model.active && <CheckIcon color="primary" sx={{ fontSize: '16px' }} />}
      </CardTitle>
      <Caption>{model.bundled ? model.description : `${model.description} · ${model.sizeMB} MB`}</Caption>
      <Box sx={{ display: 'flex', alignItems: 'center', minHeight: '32px', marginTop: '6px' }}>
        <Caption sx={{ flex: 1, fontVariantNumeric: 'tabular-nums' }}>{describeState(props)}</Caption>
        <ModelButton {...props} />
      </Box>
      {download && (
        <LinearProgress
          aria-label="下载"
          variant="determinate"
          // The total is an estimate, so the bar never says that all is there.
          value={Math.min(99, (download.loaded / Math.max(1, download.total)) * 100)}
          sx={{ position: 'absolute', inset: 'auto 0 0', height: '3px' }}
        />
      )}
    </SettingsCard>
  );
}

function ModelButton({ model, download, busy, onDownload, onCancel, onSwitch }: EmbeddingModelCardProps) {
  // Comes before the other cases and ignores busy. A running download makes its own card busy, and
  // a disabled cancel button could not stop it.
  if (download) {
    return (
      <Button size="small" onClick={onCancel}>
        取消
      </Button>
    );
  }
  // The model in use needs neither a download nor a switch.
  if (model.active) return null;
  // An installed model can be switched to, another has to be downloaded first. Both wait while any
  // model is being downloaded or applied.
  return (
    <ActionButton disabled={busy} onClick={model.installed ? onSwitch : onDownload}>
      {model.installed ? '切换' : '下载'}
    </ActionButton>
  );
}

function describeState({ model, download }: EmbeddingModelCardProps): string {
  // Rounded to whole megabytes, so a download that has just begun can read '0 MB'.
  const megabytes = (bytes: number) => `${(bytes / MB).toFixed(0)} MB`;
  if (download) return `${megabytes(download.loaded)} / ${megabytes(download.total)}`;
  // Asked before installed, so that a model which is both reads as in use and not merely as
  // downloaded.
  if (model.active) return '使用中';
  // A model that isn't there gets no text; its download button tells enough.
  return model.installed ? '已下载' : '';
}
