/*
 * Renders the open layers beside an unrelated textarea and checks that Escape drops a draft only
 * when it is pressed in the draft's own field.
 */
import { act, fireEvent, screen } from '@testing-library/react';
import { expect, it } from 'vitest';
import { noteRecord } from '../../../../common/testRecords';
import { toPageNote } from '../../../store/main/notes/noteList';
import { renderInPage } from '../../../theme/renderInPage';
import { TimelineActions } from '../actions/TimelineActions';
import { FeedMedia } from '../feed/FeedMedia';
import { noteToTimelineItem } from '../model/buildTimelineItems';
import { BubbleHostContext } from './BubbleHost';
import { BubbleLayers } from './BubbleLayers';
import { OpenLayers } from './OpenLayers';

it('gives up a draft by Escape in its own field, and not by that of another', () => {
  const host = {
    layers: new BubbleLayers(),
    actions: new TimelineActions(async () => {}),
    media: new FeedMedia(),
  };
  const item = noteToTimelineItem(toPageNote(noteRecord({ id: 1, content: '一' })));
  renderInPage(
    <BubbleHostContext value={host}>
      <textarea aria-label="elsewhere" />
      <OpenLayers items={[item]} days={[]} />
    </BubbleHostContext>,
  );
  act(() => host.layers.edit({ item, anchor: document.body }));
  const own = screen.getByDisplayValue('一');
  fireEvent.change(own, { target: { value: '一二' } });
  // The order matters: the second Escape removes the draft, so the field elsewhere has to be tried
  // while there still is one.
  for (const [field, left] of [
    [screen.getByLabelText('elsewhere'), '一二'],
    [own, undefined],
  ] as const) {
    // The key handler looks at the focused element as well as the event's path, and
    // fireEvent.keyDown moves no focus by itself.
    field.focus();
    fireEvent.keyDown(field, { key: 'Escape' });
    expect(host.layers.store.getState().draft?.text).toBe(left);
  }
});
