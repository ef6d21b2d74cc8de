import { useState } from 'react';
import { errorMessage } from '../../../../common/errorMessage';
import type { ResultEnvelope } from '../../../../common/types/result';
import { useSettingsPage } from '../useSettingsPage';

interface ServiceTest {
  /** What the user has yet to enter. With it nothing is tried. */
  readonly missing?: string;
  readonly ask: () => Promise<ResultEnvelope>;
  /** For an answer without words of its own. */
  readonly passed: string;
  readonly failed: string;
}

/** Tries an outside service with the values on screen, and tells the outcome in the page's notice. */
export function useServiceTest() {
  const { showSnackbar } = useSettingsPage();
  const [isTesting, setTesting] = useState(false);

  const runTest = async ({ missing, ask, passed, failed }: ServiceTest) => {
    if (missing) return showSnackbar(missing, 'warning');
    setTesting(true);
    try {
      const answer = await ask();
      if (answer.success) showSnackbar(answer.message || passed, 'success');
      else showSnackbar(answer.error || failed, 'error');
    } catch (error) {
      showSnackbar(errorMessage(error) || failed, 'error');
    } finally {
      setTesting(false);
    }
  };
  return { isTesting, runTest };
}
