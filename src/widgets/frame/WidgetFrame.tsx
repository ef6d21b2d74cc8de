/*
 * Decides in a fixed order what stands in a widget's place: a spinner until the instance is known,
 * a notice if it is deleted, a request for approval, and only then the document, with a network
 * banner above it where one applies. `FrameContent` gathers the instance, the environment and the
 * last height for `WidgetDocument`, whose key ends one run and starts the next.
 */
import Box from '@mui/material/Box';
import { useContext, useState } from 'react';
import { widgetSizes } from '../../../common/types/widgets/widget';
import { DEFAULT_MAX_HEIGHT } from '../../../common/widgetFrame/messages';
import { StandaloneContext } from '../../store/standaloneContext';
import { sxList } from '../../ui/styles/sxList';
import { documentAddress } from './documentAddress';
import { findFrameHeight } from './frameHeights';
import { ApprovalBanner, DeletedNotice, NetworkBanner } from './frameNotices';
import type { WidgetFrameProps } from './frameTypes';
import { useInstanceInfo } from './useInstanceInfo';
import { useWidgetEnv } from './useWidgetEnv';
import { FrameSpinner, WidgetDocument } from './WidgetDocument';

/** Runs an instance or a draft in a sandboxed frame, or shows what keeps it from running. */
export function WidgetFrame({ size = 'medium', sx, ...props }: WidgetFrameProps) {
  // A size that isn't in the list at run time falls back to `medium`.
  const knownSize = widgetSizes.includes(size) ? size : 'medium';
  return (
    <Box sx={[columnSx, knownSize === 'full' && { height: '100%' }, ...sxList(sx)]}>
      <FrameContent {...props} size={knownSize} />
    </Box>
  );
}

function FrameContent({
  instanceId,
  size = 'medium',
  surface = 'note',
  reloadKey = 0,
  minHeight = 60,
  maxHeight = DEFAULT_MAX_HEIGHT,
  showErrors = true,
  translucent = false,
  onEvent,
  onFixRequest,
  ref,
}: WidgetFrameProps) {
  const { isKnown, info, readAgain } = useInstanceInfo(instanceId);
  const instanceName = info?.instance.name ?? '';
  const { env, firstLook } = useWidgetEnv(
    { instanceId, instanceName, size, surface, maxHeight },
    translucent,
  );
  // Counts the restarts of one address. It is part of the key, so raising it mounts a new document
  // even though the address stays the same.
  const [restarts, setRestarts] = useState(0);
  const isMainWindow = useContext(StandaloneContext) === null;
  const widget = info?.widget;

  // With 234 remembered the frame starts at 234, with nothing remembered at `minHeight`;
  // `maxHeight` caps both.
  const firstHeight = Math.min(findFrameHeight({ instanceId, surface }) ?? minHeight, maxHeight);

  // No frame yet: the widget may be one that must not run.
  if (!isKnown) {
    return (
      <Box sx={{ position: 'relative', flex: 1, minHeight: firstHeight }}>
        <FrameSpinner />
      </Box>
    );
  }
  // `info` can be missing although the state is known: both notices are then passed over, and the
  // document runs without a widget.
  if (info?.instance.isDeleted) return <DeletedNotice instanceId={instanceId} onRestored={readAgain} />;
  if (widget?.pendingApproval) return <ApprovalBanner widget={widget} />;

  const address = documentAddress(env, firstLook, widget, reloadKey);
  return (
    <>
      {widget && surface !== 'probe' && <NetworkBanner widget={widget} surface={surface} />}
      <WidgetDocument
        key={`${address} ${restarts}`}
        ref={ref}
        address={address}
        firstTheme={firstLook.theme}
        caller={{ env, widget, isMainWindow, onEvent }}
        minHeight={minHeight}
        firstHeight={firstHeight}
        showErrors={showErrors}
        onFixRequest={onFixRequest}
        onRestart={() => setRestarts(restarts + 1)}
      />
    </>
  );
}

const columnSx = {
  display: 'flex',
  flexDirection: 'column',
  gap: '6px',
  width: '100%',
  minWidth: 0,
} as const;
