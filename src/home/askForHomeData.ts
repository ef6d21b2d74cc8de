import { useStore } from '../store/useStore';
import { pause } from '../utils/time/pause';
import { askForUpcomingDays } from './cards/UpcomingCard';
import { askForTodayTodos } from './cards/useTodayTodos';
import { askForCardData } from './data/useHomeCardData';
import { askForHomeInstances } from './data/useInstanceLookup';

/** Those of many years take longer. */
const LONGEST_WAIT_MS = 500;

/** Before the home page is drawn, so that its cards have their size from the first picture on. */
export async function askForHomeData(): Promise<void> {
  const notes = Promise.race([waitForNotes(), pause(LONGEST_WAIT_MS)]);
  await Promise.all([
    askForCardData(),
    askForTodayTodos(),
    askForUpcomingDays(),
    askForHomeInstances(),
    notes,
  ]);
}

/** After a start they are still on their way. */
function waitForNotes(): Promise<void> {
  return new Promise((resolve) => {
    const stop = useStore.subscribe(look);
    function look({ isLoading }: { readonly isLoading: boolean }) {
      if (isLoading) return;
      stop();
      resolve();
    }
    look(useStore.getState());
  });
}
