/*
 * Shows the stored conversations as a scrolling column, from which the user can switch, delete or
 * start multi-selecting. The list and the active id come from the store, and row clicks pass
 * through the multi-select bridge, which is handed `aiSwitchConv` along with the id. A right click
 * fills the one context menu that the rows share. The row's delete button and the menu's delete
 * item both end in `removeConversations`, which asks before anything is deleted.
 */
import Box from '@mui/material/Box';
import Typography from '@mui/material/Typography';
import type { MouseEvent } from 'react';
import { translate } from '../../i18n/translate';
import { ZezarSparkleIcon } from '../../icons/appIcons';
import { useStore } from '../../store/useStore';
import { EmptyNotice } from '../../ui/lists/ListNotice';
import { type MultiSelectListeners, useMultiSelectBridge } from '../../ui/lists/useMultiSelectBridge';
import { ItemContextMenu } from '../../ui/menus/ItemContextMenu';
import { useContextMenu } from '../../ui/menus/useContextMenu';
import { thinScrollbarSx } from '../../ui/styles/scrollbars';
import { placeMenuAt } from '../placeMenuAt';
import { ConversationRow } from './ConversationRow';
import { removeConversations } from './removeConversations';

/** All conversations, in the sidebar beside the assistant's page. */
export function ConversationHistory(listeners: MultiSelectListeners<string>) {
  // One value per selector, so that other changes in the store don't make these two render the
  // list again.
  const conversations = useStore((state) => state.aiConversations);
  const activeId = useStore((state) => state.aiActiveConvId);
  const selection = useMultiSelectBridge({
    ...listeners,
    items: conversations,
    existing: conversations,
    itemType: 'AI对话',
  });
  const { isMultiSelectMode } = selection;
  const [menu, openMenu] = useContextMenu();
  // Actions are only called from handlers, so they are read without subscribing to them.
  const { aiSwitchConv, aiNewChat } = useStore.getState();

  // The items are built at the right click, for the row under the pointer. On the active
  // conversation the switch item is disabled, as there is nothing to switch to.
  const showMenu = (event: MouseEvent, id: string) => {
    const items = [
      { label: translate('common.enterMultiSelect'), onClick: () => selection.enterMultiSelectMode(id) },
      { label: '切换到此对话', disabled: id === activeId, onClick: () => aiSwitchConv(id) },
      { label: '删除对话', danger: true, onClick: () => removeConversations([id]) },
      { label: '新建对话', onClick: () => aiNewChat() },
    ];
    // In multi-select mode the menu keeps its items but disables them, so that it can't act on a
    // single row while several are being picked.
    openMenu(
      placeMenuAt(event),
      isMultiSelectMode ? items.map((item) => ({ ...item, disabled: true })) : items,
    );
  };

  return (
    <Box sx={{ display: 'flex', flexDirection: 'column', height: '100%' }}>
      <Typography component="h2" sx={{ padding: '14px 18px 8px', fontSize: '14px', fontWeight: 600 }}>
        对话历史
      </Typography>
      <Box sx={[thinScrollbarSx, { position: 'relative', flex: 1 }]}>
        <Box component="ul" sx={{ margin: 0, padding: '0 2px 8px 8px', listStyle: 'none' }}>
          {conversations.map((conversation) => {
            const { id } = conversation;
            // `isTicked` has three states: undefined outside the mode, then true or false. Passing
            // false outside the mode would give the rows empty checkboxes and take away their
            // delete buttons.
            return (
              <ConversationRow
                key={id}
                conversation={conversation}
                isActive={id === activeId}
                isTicked={isMultiSelectMode ? selection.isSelected(id) : undefined}
                onClick={(event) => selection.handleClick(event, id, aiSwitchConv)}
                onContextMenu={(event) => showMenu(event, id)}
                onDelete={() => removeConversations([id])}
              />
            );
          })}
        </Box>
        {conversations.length === 0 && (
          <EmptyNotice icon={<ZezarSparkleIcon fontSize="inherit" />} title="暂无历史对话" />
        )}
      </Box>
      <ItemContextMenu {...menu} />
    </Box>
  );
}
