import { Suspense, useEffect, useState } from 'react';
import { usePrefsStore } from '../../store/usePrefsStore';
import { lazily } from '../../utils/lazily';

const Tour = lazily(() => import('./Tour'), 'Tour');

const SHOW_EVENT = 'zezar:show-onboarding';
const DELAY_MS = 700;

/** Shows the tour shortly after the first start, and whenever it is asked for. Its cards load only then. */
export function OnboardingTour({ ready = true }: { readonly ready?: boolean }) {
  const isSeen = usePrefsStore((state) => state.onboardingSeen);
  const [isDue, setDue] = useState(false);
  const [requests, setRequests] = useState(0);

  useEffect(() => {
    if (!ready || isSeen) return;
    const timer = setTimeout(() => setDue(true), DELAY_MS);
    return () => {
      clearTimeout(timer);
      setDue(false);
    };
  }, [ready, isSeen]);

  useEffect(() => {
    const show = () => setRequests((count) => count + 1);
    window.addEventListener(SHOW_EVENT, show);
    return () => window.removeEventListener(SHOW_EVENT, show);
  }, []);

  const finish = () => {
    usePrefsStore.getState().setPref('onboardingSeen', true);
    setRequests(0);
  };
  // With each request it begins anew.
  return (
    <Suspense>{(requests > 0 || (isDue && !isSeen)) && <Tour key={requests} onFinish={finish} />}</Suspense>
  );
}
