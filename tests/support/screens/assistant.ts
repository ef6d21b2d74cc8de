/*
 * Drives one assistant conversation from a test by calling the page's appBridge instead of
 * pressing buttons. All calls go through ask, which first waits for the bridge. Reads fetch the
 * conversation anew and keep nothing, and confirming a card takes it through begin, execute and
 * finish in that order.
 */
import type { Page } from 'playwright-core';
import { getMessagePendingActions } from '../../../common/chat/cards';
import type { ActionExecution } from '../../../common/types/ai/actionExecution';
import type { TurnOptions, TurnOutcome } from '../../../common/types/ai/aiSession';
import type {
  ConversationRecord,
  DisplayMessage,
  PendingAction,
} from '../../../common/types/ai/conversation';
import { waitForBridge } from '../waitForBridge';

/** One conversation with the assistant, held through the bridge of a page. */
export class BridgeConversation {
  constructor(
    readonly page: Page,
    readonly id = 'conversation',
  ) {}

  send(text: string, options?: TurnOptions): Promise<TurnOutcome> {
    return this.ask('ai.session.send', { conversationId: this.id, content: text, text, options });
  }

  async messages(): Promise<readonly DisplayMessage[]> {
    const answer = await this.ask<{ readonly data: ConversationRecord | null }>('conversations.get', this.id);
    return answer.data?.messages ?? [];
  }

  async lastCard(): Promise<PendingAction> {
    // Cards are flattened in message order, so this is the last card of the last message that has
    // any.
    const card = (await this.messages()).flatMap(getMessagePendingActions).at(-1);
    if (!card) throw new Error('The conversation has no card');
    return card;
  }

  async begin({ actionId }: PendingAction): Promise<boolean> {
    return (await this.ask<{ readonly success: boolean }>('ai.session.beginAction', this.id, actionId))
      .success;
  }

  /** The user's yes. False when the card could not be begun. */
  async confirm(card: PendingAction): Promise<boolean> {
    if (!(await this.begin(card))) return false;
    const { success } = await this.ask<ActionExecution>('ai.executePendingAction', card.actionId, null, card);
    // An execution that answers success false is finished too, so true below means only that the
    // card was begun.
    await this.ask('ai.session.finishAction', this.id, card.actionId, { success, message: '操作已完成' });
    return true;
  }

  async ask<Answer>(member: string, ...args: readonly unknown[]): Promise<Answer> {
    await waitForBridge(this.page);
    // ask('a.b', 'x', 1) runs appBridge.a.b(...["x",1]), so arguments have to survive JSON: an
    // undefined one arrives as null.
    return this.page.evaluate(`appBridge.${member}(...${JSON.stringify(args)})`);
  }
}
