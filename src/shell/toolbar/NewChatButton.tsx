/*
 * Starts a new AI chat through the store's `aiNewChat`, called without arguments.
 */
import { useStore } from '../../store/useStore';
import { CreateButton } from './CreateButton';

export function NewChatButton() {
  const aiNewChat = useStore((state) => state.aiNewChat);
  return <CreateButton label="新对话" onClick={() => aiNewChat()} />;
}
