import { pickFields, type StoredFields } from '../StoredItem';
import { type AiConversation, type Conversations, conversationHead } from './conversations';
import type { MainState } from './mainState';

const STORED = [
  'theme',
  'primaryColor',
  'whiteboardStyle',
  'titleBarStyle',
  'maskOpacity',
  'christmasMode',
  'editorMode',
  'aiPanelMode',
  'aiCommandCenterEnabled',
  'aiActiveConvId',
  'aiNoteConversationMap',
  'toolbarOrder',
  'floatingPanelItems',
  'contextMenuItems',
  'backgroundPattern',
  'patternOpacity',
  'wallpaperPath',
] as const satisfies readonly (keyof MainState)[];

const MAX_CONVERSATIONS = 60;

/** Selects what of the state outlives the page: choices of the user, and the heads of the latest conversations. */
export function createFieldSelector(): (state: MainState) => StoredFields {
  const selectIndex = createIndexSelector();
  return (state) => ({ ...pickFields(state, STORED), aiConversations: selectIndex(state) });
}

/** Nothing is written of its own accord while a reply grows: the index waits until it is complete. */
function createIndexSelector(): (state: Conversations) => readonly AiConversation[] {
  let source: readonly AiConversation[] | undefined;
  let index: readonly AiConversation[] = [];
  return ({ aiConversations, aiStreams }) => {
    const isStreaming = Object.keys(aiStreams).length > 0;
    if (aiConversations !== source && !isStreaming) {
      source = aiConversations;
      index = aiConversations
        .slice(0, MAX_CONVERSATIONS)
        .map((conversation) => ({ ...conversationHead(conversation), messages: [] }));
    }
    return index;
  };
}
