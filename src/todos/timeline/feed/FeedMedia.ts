import { createStore } from 'zustand';
import { toPageAddress } from '../../../../common/addresses';
import { requireBridge } from '../../../api/bridge';
import { getImageResolver } from '../../../api/images/ImageResolver';
import type { TimelineItem } from '../model/timelineItem';

/** The core answers in order, so what is drawn next would wait behind a longer row of requests. */
const ITEMS_AT_ONCE = 10;

export interface FeedMediaState {
  /** By reference. */
  readonly imageUrls: ReadonlyMap<string, string>;
  /** By reference; "" for a recording that is missing. */
  readonly audioUrls: ReadonlyMap<string, string>;
  readonly foundPreviews: ReadonlySet<string>;
  readonly failedPreviews: ReadonlySet<string>;
}

/** Finds the addresses of pictures and recordings, each once for as long as the view is open. */
export class FeedMedia {
  readonly store = createStore<FeedMediaState>(() => ({
    imageUrls: new Map(),
    audioUrls: new Map(),
    foundPreviews: new Set(),
    failedPreviews: new Set(),
  }));
  private readonly lookUps = { imageUrls: once(findImage), audioUrls: once(findAudio) };

  /** First for the drawn items, then for the others from the newest back, until the answered function is called. */
  resolve(drawn: readonly TimelineItem[], all: readonly TimelineItem[]): () => void {
    let isWanted = true;
    const resolveAll = async () => {
      await this.resolveItems(drawn);
      const waiting = all.filter(({ images, audios }) => images.length + audios.length > 0);
      while (isWanted && waiting.length > 0) await this.resolveItems(waiting.splice(-ITEMS_AT_ONCE));
    };
    void resolveAll();
    return () => {
      isWanted = false;
    };
  }

  /** A board may have no picture, and loading one that isn't there would be an error in the console. */
  async findPreview(url: string): Promise<void> {
    if (this.store.getState().foundPreviews.has(url)) return;
    const file = url.replace(/^app:\/\/|\?.*$/g, '');
    const answer = await requireBridge().images.getPath(file).catch(console.warn);
    if (!answer?.success) return this.markPreviewFailed(url);
    this.store.setState(({ foundPreviews }) => ({ foundPreviews: new Set(foundPreviews).add(url) }));
  }

  markPreviewFailed(url: string): void {
    this.store.setState(({ failedPreviews }) => ({ failedPreviews: new Set(failedPreviews).add(url) }));
  }

  /** A preview that has left the feed is tried again when it comes back. */
  keepFailuresOf(items: readonly TimelineItem[]): void {
    const { failedPreviews } = this.store.getState();
    if (failedPreviews.size === 0) return;
    const urls = items.map((item) => (item.type === 'whiteboard' ? item.whiteboardPreviewUrl : ''));
    this.store.setState({ failedPreviews: new Set(urls.filter((url) => failedPreviews.has(url))) });
  }

  private async resolveItems(items: readonly TimelineItem[]): Promise<void> {
    await Promise.all([
      this.fill(
        'imageUrls',
        items.flatMap((item) => item.images),
      ),
      this.fill(
        'audioUrls',
        items.flatMap((item) => item.audios),
      ),
    ]);
  }

  private async fill(name: 'imageUrls' | 'audioUrls', references: readonly string[]): Promise<void> {
    const known = this.store.getState()[name];
    const wanted = references.filter((reference) => !known.has(reference));
    if (wanted.length === 0) return;
    const found = await Promise.all(wanted.map(async (one) => [one, await this.lookUps[name](one)] as const));
    this.store.setState((state) => ({ [name]: new Map([...state[name], ...found]) }));
  }
}

async function findImage(reference: string): Promise<string> {
  return toPageAddress((await getImageResolver().resolve(reference)) ?? reference);
}

async function findAudio(reference: string): Promise<string> {
  if (/^(?:https?:|file:|data:audio)/i.test(reference)) return reference;
  const answer = await requireBridge().audio.resolveSource(reference).catch(console.warn);
  return (answer?.success && answer.data) || '';
}

function once(find: (reference: string) => Promise<string>): typeof find {
  const answers = new Map<string, Promise<string>>();
  return (reference) => {
    const answer = answers.get(reference) ?? find(reference);
    answers.set(reference, answer);
    return answer;
  };
}
