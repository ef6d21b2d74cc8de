import { create } from 'zustand';
import { pickFields, StoredItem } from '../StoredItem';
import { defaultHomeCards, widgetCardId } from './homeCards';
import { migrateHome } from './migrateHome';
import { isRestorableView, isStartupView, type RestorableView, type StartupView } from './startupViews';

/** The layout of the home page on this computer, and the view with which the program starts. */
interface HomeFields {
  /** In their order on the page, none twice. */
  readonly cards: readonly string[];
  /** Cards that take two columns. */
  readonly wide: Readonly<Record<string, boolean>>;
  readonly startupView: StartupView;
  readonly lastView: RestorableView;
  readonly aiBarHidden: boolean;
  /** Until the page is loaded again. */
  readonly aiBarHiddenThisSession: boolean;
  readonly editing: boolean;
}

interface HomeState extends HomeFields {
  setAiBarHidden(isHidden: boolean): void;
  hideAiBarThisSession(): void;
  toggleWide(cardId: string): void;
  /** Anything but a start-up view becomes "notes". */
  setStartupView(view: string): void;
  /** Remembers only views with which the program can start again. */
  setLastView(view: string): void;
  setEditing(isEditing: boolean): void;
  addCard(cardId: string): void;
  removeCard(cardId: string): void;
  /** Puts the card in front of the target, or last when the target isn't on the page. */
  moveCard(cardId: string, targetId?: string | null): void;
}

const item = new StoredItem({ name: 'Zezar-home', version: 3, migrate: migrateHome });

export const useHomeStore = create<HomeState>()((set, get) => ({
  ...item.layOver<HomeFields>({
    cards: defaultHomeCards(),
    wide: {},
    startupView: 'notes',
    lastView: 'notes',
    aiBarHidden: false,
    aiBarHiddenThisSession: false,
    editing: false,
  }),

  setAiBarHidden: (isHidden) => set({ aiBarHidden: Boolean(isHidden), aiBarHiddenThisSession: false }),
  hideAiBarThisSession: () => set({ aiBarHiddenThisSession: true }),
  toggleWide: (cardId) => set(({ wide }) => ({ wide: { ...wide, [cardId]: !wide[cardId] } })),
  setStartupView: (view) => set({ startupView: isStartupView(view) ? view : 'notes' }),
  setLastView: (view) => {
    if (isRestorableView(view) && view !== get().lastView) set({ lastView: view });
  },
  setEditing: (isEditing) => set({ editing: Boolean(isEditing) }),

  addCard: (cardId) => {
    if (!get().cards.includes(cardId)) set(({ cards }) => ({ cards: [...cards, cardId] }));
  },
  removeCard: (cardId) => set(({ cards }) => ({ cards: cards.filter((card) => card !== cardId) })),
  moveCard: (cardId, targetId) => {
    if (cardId === targetId) return;
    const others = get().cards.filter((card) => card !== cardId);
    const target = others.indexOf(targetId ?? '');
    set({ cards: others.toSpliced(target === -1 ? others.length : target, 0, cardId) });
  },
}));

const followed = item.follow(useHomeStore, (state) =>
  pickFields(state, ['cards', 'wide', 'startupView', 'lastView', 'aiBarHidden']),
);

// At once, because the cards may come from the widget store's item, which keeps them only until it is written again.
if (!item.isUpToDate()) followed.save();

export function isInstanceOnHome(state: Pick<HomeState, 'cards'>, instanceId: string): boolean {
  return state.cards.includes(widgetCardId(instanceId));
}

/** Whether the instance is on the home page afterwards. */
export function toggleInstanceOnHome(instanceId: string): boolean {
  const home = useHomeStore.getState();
  const wasThere = isInstanceOnHome(home, instanceId);
  if (wasThere) home.removeCard(widgetCardId(instanceId));
  else home.addCard(widgetCardId(instanceId));
  return !wasThere;
}
