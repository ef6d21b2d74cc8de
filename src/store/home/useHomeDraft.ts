import { create } from 'zustand';
import { StoredItem } from '../StoredItem';

const NO_DRAFTS = { quickNote: '', todayTodo: '', question: '' };

type Drafts = Readonly<typeof NO_DRAFTS>;

const item = new StoredItem({ name: 'zezar-home-drafts' });
const useDrafts = create<Drafts>(() => item.layOver(NO_DRAFTS));
item.follow(useDrafts, (drafts) => drafts);

/** What stands in a box of the home page until it is sent. The page itself goes with each look at another view. */
export function useHomeDraft(name: keyof Drafts) {
  const text = useDrafts((drafts) => drafts[name]);
  const setText = (change: string | ((now: string) => string)) =>
    useDrafts.setState((drafts) => ({
      [name]: typeof change === 'string' ? change : change(drafts[name]),
    }));
  return [text, setText] as const;
}

export function readHomeDraft(name: keyof Drafts): string {
  return useDrafts.getState()[name];
}
