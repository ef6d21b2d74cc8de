/*
 * Works out which cards the picker offers for a query. A snapshot of the home page, taken when the
 * query changes, decides which cards are listed, while the live store decides which of them are
 * marked as added. Built-in cards and widget instances take the same path; the AI bar has a flag
 * of its own in the store and is handled apart.
 */
import { useState } from 'react';
import type { InstanceChoice } from '../../../common/types/widgets/widgetSummary';
import { resolveWidgetIcon } from '../../icons/widgetIconNames';
import { HOME_BUILTIN_CARDS, useHomeStore, widgetCardId } from '../../store/home';
import { widgetInstanceLabel } from '../../store/widgets/widgetLinks';
import { useWidgetAnswer, type WidgetQuestion } from '../../widgets/useWidgetAnswer';
import type { AddCardMenuItemProps } from './AddCardMenuItem';

export interface CardOffer extends AddCardMenuItemProps {
  /**
   * The id under which the home store keeps the card; for a widget it comes from widgetCardId.
   */
  readonly id: string;
}

const readAllInstances: WidgetQuestion<readonly InstanceChoice[]> = (widgets) => widgets.allInstances();

const AI_BAR: CardOffer = {
  id: 'ai-bar',
  name: '问 ZezarAI 输入框',
  description: '首页顶部的 AI 输入框',
  onAdd: () => useHomeStore.getState().setAiBarHidden(false),
};

/**
 * What matches the query, which is in lower case, and wasn't on the home page when that was typed: what is added stays in its place,
 * as one adds several in a row.
 */
export function useCardOffers(query: string): Record<'builtIn' | 'widgets', readonly CardOffer[]> {
  const { cards, aiBarHidden, addCard } = useHomeStore();
  // With "tags" absent from this snapshot, adding it leaves its row in the list, now with isAdded
  // true. The row goes when the query changes and a new snapshot holds "tags".
  const [former, setFormer] = useState({ query, cards, aiBarHidden });
  // Setting state while rendering makes React render again at once, before anything is drawn from
  // the old snapshot. The comparison ends this after one round.
  if (former.query !== query) setFormer({ query, cards, aiBarHidden });
  // An empty query matches each name.
  const matches = ({ name }: Pick<CardOffer, 'name'>) => name.toLowerCase().includes(query);
  const offer = (all: readonly Omit<CardOffer, 'onAdd'>[]) =>
    all
      .filter((card) => !former.cards.includes(card.id) && matches(card))
      .map((card) => ({ ...card, isAdded: cards.includes(card.id), onAdd: () => addCard(card.id) }));
  // Without an answer there are no widget offers. Only instances with a compact size qualify,
  // since HomeWidgetCard draws them in that size.
  const widgetCards = (useWidgetAnswer(readAllInstances, 'all') ?? [])
    .filter(({ sizes }) => sizes.includes('compact'))
    .map(({ id, name, widgetName, widgetIcon }) => ({
      id: widgetCardId(id),
      name: widgetInstanceLabel(widgetName, name),
      icon: resolveWidgetIcon(widgetIcon),
    }));
  return {
    builtIn: [
      ...(former.aiBarHidden && matches(AI_BAR) ? [{ ...AI_BAR, isAdded: !aiBarHidden }] : []),
      ...offer(HOME_BUILTIN_CARDS),
    ],
    widgets: offer(widgetCards),
  };
}
