import { ChatMarkdown } from '../ai/messages/ChatMarkdown';

/** What a widget says about its use. It comes from outside as the assistant's words do: no HTML, nothing is fetched. */
export function HelpText({ text }: { readonly text: string }) {
  return <ChatMarkdown compact content={text} />;
}
