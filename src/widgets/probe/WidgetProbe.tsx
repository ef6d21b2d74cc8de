import { ThemeProvider } from '@mui/material/styles';
import { useEffect, useState } from 'react';
import { PROBE_THEMES } from '../../theme/widgetThemes';
import type { ProbeRequest } from '../../utils/widgets/widgetProbe';
import { WidgetFrame } from '../frame/WidgetFrame';
import { ProbeRun } from './ProbeRun';

interface WidgetProbeProps {
  readonly request: ProbeRequest;
  readonly onDone: (id: string) => void;
}

const HEIGHTS = { full: 600, medium: 600, compact: 320 } as const;

/** Runs a draft at one size and in one theme, and answers the request with what it reported. */
export function WidgetProbe({ request, onDone }: WidgetProbeProps) {
  const [run] = useState(() => new ProbeRun(request, onDone));
  useEffect(() => run.watch(), [run]);

  const { draftId, size, viewport } = request;
  return (
    <ThemeProvider theme={PROBE_THEMES[viewport.theme === 'dark' ? 'dark' : 'light']}>
      <WidgetFrame
        instanceId={draftId}
        size={size}
        surface="probe"
        minHeight={48}
        maxHeight={HEIGHTS[size]}
        showErrors={false}
        onEvent={(report) => run.record(report)}
        // Those of overlapping checks lie on each other, so that all stay inside the window.
        sx={{ position: 'absolute', width: viewport.width ?? 480, height: HEIGHTS[size] }}
      />
    </ThemeProvider>
  );
}
