import { isRecord } from '../../../common/isRecord';
import type { Bounds } from '../../../common/types/system/window';
import {
  type DesktopCard,
  type DesktopCardEntry,
  isHomeCardId,
} from '../../../common/types/widgets/desktopCard';
import type { SettingDAO } from '../../dao/SettingDAO';
import { jsonOrNothing } from '../../utils/jsonOrNothing';

export type CardSettings = Pick<SettingDAO, 'get' | 'set'>;
type CardSubject = Pick<DesktopCardEntry, 'cardId' | 'instanceId'>;
type CardChanges = Partial<Pick<DesktopCardEntry, 'size' | 'layer' | 'bounds'>>;

const KEY = 'desktop_widgets';

/** The one name of a card, here and among the windows. */
export function cardKey({ cardId, instanceId = '' }: CardSubject): string {
  return cardId ? `home:${cardId}` : instanceId;
}

/**
 * The cards on this computer's desktop, in the order in which they were pinned. A failure of the database is thrown:
 * taken for an empty list, it would be written back as one.
 */
export class PinnedCards {
  constructor(private readonly settings: CardSettings) {}

  list(): readonly DesktopCard[] {
    const value = this.settings.get(KEY)?.value;
    const stored: unknown = typeof value === 'string' ? jsonOrNothing(value) : value;
    if (!Array.isArray(stored)) return [];
    return stored.flatMap((element) => readEntry(element) ?? []).map(withKey);
  }

  find(key: string): DesktopCard | undefined {
    return this.list().find((card) => card.key === key);
  }

  add(entry: DesktopCardEntry): DesktopCard {
    const card = withKey(entry);
    this.write([...this.list(), card]);
    return card;
  }

  /** Null for a key that names no card. */
  update(key: string, changes: CardChanges): DesktopCard | null {
    const cards = this.list();
    const card = cards.find((other) => other.key === key);
    if (!card) return null;
    const changed = { ...card, ...changes };
    this.write(cards.map((other) => (other === card ? changed : other)));
    return changed;
  }

  remove(key: string): void {
    this.write(this.list().filter((card) => card.key !== key));
  }

  private write(cards: readonly DesktopCard[]): void {
    const entries = cards.map(({ key: _key, ...entry }) => entry);
    this.settings.set(KEY, JSON.stringify(entries), 'string', '固定在桌面的卡片（仅本机）');
  }
}

function withKey(entry: DesktopCardEntry): DesktopCard {
  return { ...entry, key: cardKey(entry) };
}

function readEntry(stored: unknown): DesktopCardEntry | undefined {
  if (!isRecord(stored)) return undefined;
  const { cardId, instanceId, size, layer, alwaysOnTop } = stored;
  // Earlier versions knew no layers.
  const isOnTop = layer === 'top' || (layer !== 'desktop' && alwaysOnTop === true);
  const place = {
    layer: isOnTop ? 'top' : 'desktop',
    bounds: readBounds(stored.bounds),
    pinnedAt: Number(stored.pinnedAt) || 0,
  } as const;
  if (isHomeCardId(cardId)) return { cardId, size: 'compact', ...place };
  if (typeof instanceId !== 'string' || !instanceId) return undefined;
  return { instanceId, size: size === 'compact' ? size : 'medium', ...place };
}

/** A number that was lost becomes NaN, and the card gets the usual one when it is placed. */
function readBounds(stored: unknown): Bounds | null {
  if (!isRecord(stored)) return null;
  const read = (value: unknown) => (typeof value === 'number' ? value : Number.NaN);
  return { x: read(stored.x), y: read(stored.y), width: read(stored.width), height: read(stored.height) };
}
