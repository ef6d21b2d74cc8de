/*
 * Shows one direction of a vault run as a card: a heading with a button that unfolds the options,
 * the start button, and below it the progress or the error. The words come from VAULT_WORDS by
 * direction and the state of the run from useVaultRun, so the card itself holds only whether it is
 * unfolded. Progress picks its view by phase: a line of text at the start, a bar during the work,
 * and a summary at the end.
 */
import Alert from '@mui/material/Alert';
import Box from '@mui/material/Box';
import Collapse from '@mui/material/Collapse';
import IconButton from '@mui/material/IconButton';
import LinearProgress from '@mui/material/LinearProgress';
import Stack from '@mui/material/Stack';
import Typography from '@mui/material/Typography';
import { type ReactNode, useState } from 'react';
import { ChevronDownIcon } from '../../../icons/controlIcons';
import { prefersReducedMotion } from '../../../utils/dom/prefersReducedMotion';
import { ActionButton } from '../../shared/ActionButton';
import { SettingsCard } from '../../shared/SettingsCard';
import { CardTitle } from '../../shared/texts';
import { useVaultRun } from './useVaultRun';
import type { Direction, VaultProgress } from './vaultProgress';
import type { Outcome } from './vaultRequests';
import { summarize, VAULT_WORDS } from './vaultWords';

interface VaultCardProps {
  readonly direction: Direction;
  /**
   * Has to answer a failure as an Outcome and not reject: runVault awaits it without a catch, and
   * a rejection would skip the step that stops following the events.
   */
  readonly request: () => Promise<Outcome>;
  /** The controls of the options, once those are known. */
  readonly children: ReactNode;
}

export function VaultCard({ direction, request, children }: VaultCardProps) {
  const { title, verb, start: startLabel } = VAULT_WORDS[direction];
  // Progress and error can both be set. Both are cleared only when a run starts, so a run that
  // fails halfway shows its last progress with the error below it.
  const { isRunning, progress, error, start } = useVaultRun(direction, request);
  // Belongs to the mounted card, so it starts folded again after a change of tab, while the run
  // does not start over.
  const [isUnfolded, setIsUnfolded] = useState(false);
  return (
    <SettingsCard>
      <Box sx={{ display: 'flex', alignItems: 'center', justifyContent: 'space-between' }}>
        <CardTitle component="h4">{title}</CardTitle>
        <IconButton
          size="small"
          aria-label={`展开${verb}配置`}
          aria-expanded={isUnfolded}
          onClick={() => setIsUnfolded(!isUnfolded)}
        >
          <ChevronDownIcon sx={{ fontSize: '18px', rotate: isUnfolded ? '180deg' : undefined }} />
        </IconButton>
      </Box>
      <Collapse in={isUnfolded} timeout={prefersReducedMotion() ? 0 : 'auto'}>
        {children && (
          <Stack sx={{ marginTop: '8px', paddingLeft: '16px', borderLeft: 2, borderColor: 'divider' }}>
            {children}
          </Stack>
        )}
      </Collapse>
      <Stack spacing="12px" sx={{ marginTop: '12px' }}>
        <ActionButton fullWidth busy={isRunning} onClick={start}>
          {isRunning ? `${verb}中...` : startLabel}
        </ActionButton>
        {progress && <Progress direction={direction} progress={progress} />}
        {error !== undefined && <Alert severity="error">{`${verb}失败：${error}`}</Alert>}
      </Stack>
    </SettingsCard>
  );
}

function Progress({
  direction,
  progress,
}: {
  readonly direction: Direction;
  readonly progress: VaultProgress;
}) {
  const { verb, items } = VAULT_WORDS[direction];
  // A phase added to VaultProgress needs a case here as well, or nothing is drawn for it.
  switch (progress.phase) {
    case 'started':
      return (
        <Typography
          variant="body2"
          color="textSecondary"
        >{`开始${verb}，共 ${progress.total} 个${items}...`}</Typography>
      );
    // The bar takes a value from 0 to 100, hence the factor: 30 of 120 gives 25.
    case 'processing':
      return (
        <Stack spacing="6px">
          <Typography
            variant="body2"
            color="textSecondary"
          >{`处理中：${progress.current} / ${progress.total}`}</Typography>
          <LinearProgress
            variant="determinate"
            value={(progress.current / progress.total) * 100}
            aria-label={`${verb}进度`}
          />
        </Stack>
      );
    case 'completed': {
      // The first line is the headline and the rest become small print. With 8 successes, 1 error,
      // 1 warning and a message for both issues there are four lines: the outcome, two failures
      // and the count of warnings. The severity is then a warning.
      const { severity, lines } = summarize(direction, progress);
      const [outcome, ...details] = lines;
      return (
        <Alert severity={severity}>
          {outcome}
          {details.map((detail) => (
            <Typography key={detail} component="div" variant="caption" sx={{ overflowWrap: 'anywhere' }}>
              {detail}
            </Typography>
          ))}
        </Alert>
      );
    }
  }
}
