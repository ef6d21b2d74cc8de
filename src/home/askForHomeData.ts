import { askForUpcomingDays } from './cards/UpcomingCard';
import { askForTodayTodos } from './cards/useTodayTodos';
import { askForCardData } from './data/useHomeCardData';

/** Before the home page is drawn, so that its cards have their size from the first picture on. */
export async function askForHomeData(): Promise<void> {
  await Promise.all([askForCardData(), askForTodayTodos(), askForUpcomingDays()]);
}
