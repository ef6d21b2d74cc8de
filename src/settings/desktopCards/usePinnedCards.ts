/*
 * Keeps the list of pinned cards, each with a name fit to show, and removes one on request.
 * listCards asks the core for the entries and resolves their names side by side: cards of the home
 * page from a local table, widgets through a further call. A removal drops the card from the state
 * without reading the list again.
 */
import { useEffect, useState } from 'react';
import { errorMessage } from '../../../common/errorMessage';
import type { DesktopCard } from '../../../common/types/widgets/desktopCard';
import { requireData } from '../../api/requireData';
import { HOME_BUILTIN_CARDS } from '../../store/home/homeCards';
import { widgetInstanceLabel } from '../../store/widgets/widgetLinks';
import { useSettingsPage } from '../shared/useSettingsPage';

export interface PinnedCard {
  readonly key: string;
  readonly name: string;
  /** It stays above other windows. */
  readonly top: boolean;
}

/** The cards on the desktop. They are pinned and closed in other windows, so they are read again with the focus. */
export function usePinnedCards() {
  const { showSnackbar } = useSettingsPage();
  const [cards, setCards] = useState<readonly PinnedCard[]>([]);
  useEffect(() => {
    // A failed reading is only logged, so the list from the last good one stays.
    const load = () => listCards().then(setCards, (error) => console.warn('读取桌面卡片失败:', error));
    void load();
    window.addEventListener('focus', load);
    return () => window.removeEventListener('focus', load);
  }, []);

  const remove = async (key: string) => {
    try {
      // Throws if the core refuses, so a card leaves the list only after it has really been
      // unpinned.
      requireData(await appBridge.widgets.unpinFromDesktop(key), '移除失败');
      // Filters the list as it is by now, since a focus may have loaded a new one during the wait.
      setCards((present) => present.filter((card) => card.key !== key));
    } catch (error) {
      showSnackbar(errorMessage(error), 'error');
    }
  };
  return { cards, remove };
}

async function listCards(): Promise<PinnedCard[]> {
  const entries = requireData(await appBridge.widgets.listDesktop(), '没有卡片列表');
  // Keeps the order of the entries. A single rejection would lose the whole list, which is why the
  // lookup of a widget catches its own failure.
  return Promise.all(
    entries.map(async (entry) => ({
      key: entry.key,
      name: await resolveDesktopCardName(entry),
      top: entry.layer === 'top',
    })),
  );
}

async function resolveDesktopCardName(card: DesktopCard): Promise<string> {
  // A cardId marks a card of the home page; the others are widgets and are looked up by
  // instanceId. Both ways end in a general word when no name is found.
  if (card.cardId !== undefined)
    return HOME_BUILTIN_CARDS.find(({ id }) => id === card.cardId)?.name ?? '首页卡片';
  const answer = await appBridge.widgets.getInstance(card.instanceId).catch(() => undefined);
  return answer?.success && answer.data
    ? widgetInstanceLabel(answer.data.widget.name, answer.data.instance.name)
    : '组件';
}
