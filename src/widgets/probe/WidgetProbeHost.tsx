import { Suspense, useCallback, useEffect, useState } from 'react';
import { lazily } from '../../utils/lazily';
import { type ProbeRequest, probeHostRequest } from '../../utils/widgets/widgetProbe';

const WidgetProbe = lazily(() => import('./WidgetProbe'), 'WidgetProbe');

/** Runs the drafts of the preview check, unseen. The main window has one. */
export function WidgetProbeHost() {
  const [requests, setRequests] = useState<readonly ProbeRequest[]>([]);
  const remove = useCallback((id: string) => setRequests((all) => all.filter((each) => each.id !== id)), []);
  useEffect(() => {
    probeHostRequest.current = (request) => setRequests((all) => [...all, request]);
    return () => {
      probeHostRequest.current = null;
    };
  }, []);

  if (requests.length === 0) return null;
  return (
    <div inert aria-hidden style={hostStyle}>
      <Suspense>
        {requests.map((request) => (
          <WidgetProbe key={request.id} request={request} onDone={remove} />
        ))}
      </Suspense>
    </div>
  );
}

/** Inside the window: elsewhere a frame gets no animation frames, and a widget that draws in one would seem blank. */
const hostStyle = {
  position: 'fixed',
  top: 0,
  left: 0,
  zIndex: -1,
  opacity: 0,
  pointerEvents: 'none',
} as const;
