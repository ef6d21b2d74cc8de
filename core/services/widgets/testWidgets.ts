/*
 * Builds what widget tests share: documents with a manifest in them, and a widget service whose
 * dialogs, clipboard, chat and outgoing messages are recorded or mocked. `useWidgets` registers
 * Vitest hooks, so it has to be called while tests are collected, not inside one. The object it
 * returns stays the same while its fields are replaced before each test, so they must be read from
 * it when a test runs.
 */
import { afterEach, beforeEach, vi } from 'vitest';
import { TagDAO } from '../../dao/TagDAO';
import { TodoDAO } from '../../dao/TodoDAO';
import { useTestDatabase } from '../../dao/testDatabase';
import { createRecordingShell } from '../../shell/recording/RecordingShell';
import type { AIService } from '../aiService/AIService';
import { NoteService } from '../notes/NoteService';
import { TagService } from '../tags/TagService';
import { TodoService } from '../todos/TodoService';
import type { WidgetNotification } from './calls/types';
import { MANIFEST_TYPE } from './manifest';
import { WidgetService } from './WidgetService';

export function widgetCode(manifest: object = {}, body = '<p>hello</p>'): string {
  const block = `<script type="${MANIFEST_TYPE}">${JSON.stringify(manifest)}</script>`;
  return `<!doctype html><html><head>${block}</head><body>${body}</body></html>`;
}

/** A widget service over a real database, new for each test, and what it has told the outside. */
export function useWidgets() {
  const manager = useTestDatabase();
  const build = () => {
    const { shell, dialogs } = createRecordingShell('');
    const notes = new NoteService(manager);
    const todos = new TodoService(new TodoDAO(manager), new TagService(new TagDAO(manager)), shell.channels);
    const sent: [channel: string, payload: unknown][] = [];
    const notifications: WidgetNotification[] = [];
    const chat = vi.fn<AIService['chat']>();
    const service = new WidgetService({
      noteService: notes,
      todoService: todos,
      aiService: { chat },
      broadcast: (channel, payload) => sent.push([channel, payload]),
      showNotification: (notification) => notifications.push(notification),
      dialogs,
      clipboard: shell.clipboard,
    });
    return { service, notes, todos, chat, dialogs, clipboard: shell.clipboard, sent, notifications };
  };
  const world = {
    manager,
    ...build(),
    /** A new widget, and the way to call as its first instance. */
    add(manifest: object = {}, { trusted = true } = {}) {
      // Goes through `world` at the time of the call, so it reaches the service of the running
      // test and not the one built first.
      const { widget, instance } = world.service.createWidget({ code: widgetCode(manifest), trusted });
      const call = (method: string, params = {}) => world.service.handleRpc(instance.id, method, params);
      return { widgetId: widget.id, instanceId: instance.id, call };
    },
  };
  beforeEach(() => void Object.assign(world, build()));
  afterEach(() => {
    // Stopped while a clock that the test may have faked is still in place, so that timers made
    // under it can be cleared by it.
    world.service.stopScheduler();
    vi.useRealTimers();
  });
  return world;
}
