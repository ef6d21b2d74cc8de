/*
 * Draws the active conversation as a scrolling log with the composer over its end. useChat
 * supplies the session, the composer, the follower that scrolls the log and the handlers for
 * cards. The log holds the stored rows, then the reply that is growing, then a banner for a reply
 * in another conversation. The composer reports its height, which comes back as bottom padding so
 * that the last row isn't covered.
 */
import Box from '@mui/material/Box';
import { useEffect, useLayoutEffect, useState } from 'react';
import { useStore } from '../../store/useStore';
import { scrollbarSx } from '../../ui/styles/scrollbars';
import { currentPageLocation } from '../../utils/pageLocation';
import { Welcome } from '../prompts/Welcome';
import { isPlanning, useChat } from '../useChat';
import { ChatComposer } from './ChatComposer';
import { GrowingRow } from './GrowingRow';
import { OtherConversationBanner } from './OtherConversationBanner';
import { StoredRows } from './StoredRows';

/** It measures nothing while the view is hidden. */
const LEAST_COMPOSER_HEIGHT = 98;

/**
 * Kept outside the component, so that Welcome gets the same object on each render.
 */
const WELCOME_LOOK = { orbHeight: 130, orbScale: 0.6, titleSize: 20, tickerWidth: 340 };

/** The assistant's own page, with the active conversation. It lives on while another view is shown. */
export function AIChatView({ onTodoUpdated }: { readonly onTodoUpdated: () => void }) {
  const isShown = useStore((state) => state.currentView === 'ai');
  const conversationId = useStore((state) => state.aiActiveConvId);
  // Undefined when the list has no conversation with the active id; the note id below then falls
  // back to null.
  const conversation = useStore((state) => state.aiConversations.find(({ id }) => id === conversationId));
  const { session, composer, follower, cardHandlers, isEmpty } = useChat(isShown, {
    conversationId,
    noteId: conversation?.noteId ?? null,
    scene: 'chat_panel',
    requestPrefix: 'aichat',
    // A function, so that the location is read from the store at the time of the call, not of the
    // render.
    getLocation: () => currentPageLocation(useStore.getState()),
    actionDeps: { currentNote: null },
    onTodoUpdated,
  });
  const { messages, displayMessages, executingActionIds, loading, awaitingConfirm } = session;
  const { backgroundStreamingId, send, cancel, undoMemory } = session;
  const plans = isPlanning(conversation);
  const [composerHeight, setComposerHeight] = useState(0);
  // A change in composer height changes the log's padding, so the follower is called again before
  // the browser paints.
  useLayoutEffect(() => follower.keepUp(), [follower, composerHeight]);
  useEffect(() => follower.jumpToEnd(), [follower]);
  // The field takes the keyboard itself only when it is drawn, and this view lives on.
  useEffect(() => {
    // Runs as well when the composer changes while the view is shown; a hidden view leaves the
    // focus alone.
    if (isShown) composer.takeFocusBack();
  }, [composer, isShown]);

  // The key on StoredRows mounts it anew for another conversation, so no row state carries over.
  // While the view is hidden the growing reply isn't drawn and Welcome is paused. The padding
  // never falls below 98: a reported height of 0 gives 98, one of 140 gives 140.
  return (
    <Box sx={{ position: 'relative', height: '100%' }}>
      <Box {...follower.listProps} role="log" aria-label="对话" sx={[scrollbarSx, scrollerSx]}>
        <Box sx={listSx} style={{ paddingBottom: Math.max(composerHeight, LEAST_COMPOSER_HEIGHT) }}>
          {isEmpty && (
            <Welcome
              scope={plans ? 'planning' : 'general'}
              line={plans ? '从一个规划模板开始，或直接告诉我你想完成什么' : undefined}
              look={WELCOME_LOOK}
              paused={!isShown}
              onSelect={composer.offer}
            />
          )}
          <StoredRows
            key={conversationId}
            {...{
              messages,
              displayMessages,
              executingActionIds,
              loading,
              send,
              undoMemory,
              composer,
              cardHandlers,
            }}
          />
          {loading && isShown && <GrowingRow session={session} />}
          {backgroundStreamingId && (
            <OtherConversationBanner
              conversationId={backgroundStreamingId}
              onStop={session.cancelConversation}
            />
          )}
        </Box>
      </Box>
      <ChatComposer
        {...{ composer, loading, awaitingConfirm, send, cancel }}
        onHeightChange={setComposerHeight}
      />
    </Box>
  );
}

/**
 * Room for the scrollbar is kept on both sides, so the centred column doesn't shift when the bar
 * appears.
 */
const scrollerSx = { height: '100%', overflowY: 'auto', scrollbarGutter: 'stable both-edges' } as const;

/**
 * The 0 for the bottom padding is overridden by the inline style, which beats a class.
 */
const listSx = {
  display: 'flex',
  flexDirection: 'column',
  maxWidth: '900px',
  minHeight: '100%',
  marginX: 'auto',
  padding: '24px 24px 0',
} as const;
