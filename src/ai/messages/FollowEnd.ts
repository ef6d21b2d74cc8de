import { useLayoutEffect } from 'react';
import { createStore } from 'zustand';
import { prefersReducedMotion } from '../../utils/dom/prefersReducedMotion';
import type { AiChatSession } from '../session/useAiChatSession';

const FOLLOW_DISTANCE = 80;

/** Keeps a list of messages at its end as long as the user is there. */
export class FollowEnd {
  readonly store = createStore(() => ({ isAtEnd: true, hasNews: false }));
  private list: HTMLElement | null = null;

  /** For the element that scrolls. */
  readonly listProps = {
    ref: (list: HTMLElement | null) => {
      this.list = list;
      this.measure();
      if (!list) return;
      // Less room, as when the field below grows, must not cover the end. A hidden list gets its room back here too.
      const sizes = new ResizeObserver(this.keepUp);
      sizes.observe(list);
      return () => {
        sizes.disconnect();
        this.list = null;
      };
    },
    onScroll: () => this.measure(),
    // A picture takes its room only when it has loaded.
    onLoadCapture: () => this.keepUp(),
  };

  /** The place is that from before the change: one long piece of text must not shake the user off. */
  contentChanged(): void {
    if (this.store.getState().isAtEnd) this.keepUp();
    else this.store.setState({ hasNews: true });
  }

  readonly keepUp = (): void => {
    if (this.list && this.store.getState().isAtEnd) this.list.scrollTop = this.list.scrollHeight;
  };

  /** Whatever the place is now. A hidden list gets there once it shows. */
  readonly jumpToEnd = (): void => {
    this.store.setState({ isAtEnd: true, hasNews: false });
    this.keepUp();
    requestAnimationFrame(this.keepUp);
  };

  readonly glideToEnd = (): void =>
    this.list?.scrollTo({
      top: this.list.scrollHeight,
      behavior: prefersReducedMotion() ? 'auto' : 'smooth',
    });

  private measure(): void {
    if (!this.list?.clientHeight) return;
    const { scrollHeight, scrollTop, clientHeight } = this.list;
    const isAtEnd = scrollHeight - scrollTop - clientHeight <= FOLLOW_DISTANCE;
    this.store.setState(({ hasNews }) => ({ isAtEnd, hasNews: hasNews && !isAtEnd }));
  }
}

/** Tells the follower of everything that makes the list longer. */
export function useFollowing(follower: FollowEnd, session: AiChatSession, isShown: boolean): void {
  const { messages, streamContent, toolCalls, steps, loading, backgroundStreamingId } = session;
  useLayoutEffect(() => {
    if (isShown) follower.contentChanged();
  }, [
    follower,
    isShown,
    messages,
    streamContent,
    toolCalls.length,
    steps.length,
    loading,
    backgroundStreamingId,
  ]);
}
