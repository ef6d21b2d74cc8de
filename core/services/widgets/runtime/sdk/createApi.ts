/*
 * Builds the object that a widget's code calls. Nearly every member gathers its arguments into one
 * params record and hands it to `call` under a fixed method name, so what comes back is whatever
 * `call` gives. `env`, `ready` and `on` are passed through instead, and collections go to
 * `openCollection`. Arguments are `unknown` because nothing checks a widget's own code, so several
 * are made strings here first.
 */
import type { CallParams } from '../../../../../common/widgetFrame/messages';
import { call } from './calls';
import { openCollection } from './collection';
import { env } from './env';
import { on } from './events';

/** The global `zezar`. The guide for the model (../../guide) describes the same members. */
export function createApi(ready: Promise<typeof env>) {
  return {
    version: 1,
    env,
    ready,
    on,
    data: {
      collection: (name: unknown) => openCollection(name),
      from: (instanceId: unknown) => ({
        collection: (name: unknown) => openCollection(name, String(instanceId)),
      }),
      collections: () => call('data.collections'),
    },
    notes: {
      list: passOn('notes.list'),
      get: (id: unknown) => call('notes.get', { id }),
      create: passOn('notes.create'),
      // `id` comes after the spread, so it wins: `update('a', { id: 'b' })` still changes 'a'. A
      // patch left out spreads to nothing.
      update: (id: unknown, patch?: CallParams) => call('notes.update', { ...patch, id }),
    },
    todos: {
      list: passOn('todos.list'),
      create: passOn('todos.create'),
      update: (id: unknown, patch?: CallParams) => call('todos.update', { ...patch, id }),
    },
    ai: {
      // A string is sent as `prompt`, and whatever else is given as `messages`. The options are
      // spread last and can replace either.
      complete: (prompt: unknown, options?: CallParams) =>
        call('ai.complete', {
          ...(typeof prompt === 'string' ? { prompt } : { messages: prompt }),
          ...options,
        }),
    },
    ui: {
      openNote: (id: unknown) => call('ui.openNote', { id }),
      // Only `type` is taken from the options.
      toast: (message: unknown, options?: CallParams) =>
        call('ui.toast', { message: asText(message), type: options?.type }),
      confirm: (message: unknown) => call('ui.confirm', { message: asText(message) }),
    },
    state: {
      get: (key: unknown) => call('state.get', { key: String(key) }),
      set: (key: unknown, value: unknown) => call('state.set', { key: String(key), value }),
    },
    net: {
      fetch: (url: unknown, options?: CallParams) => call('net.fetch', { url: String(url), ...options }),
    },
    notify: (title: unknown, body: unknown) => call('notify', { title: asText(title), body: asText(body) }),
    schedule: {
      set: passOn('schedule.set'),
      remove: (id: unknown) => call('schedule.remove', { id: String(id) }),
      list: () => call('schedule.list'),
    },
    files: { pick: passOn('files.pick'), save: passOn('files.save') },
    clipboard: { write: (text: unknown) => call('clipboard.write', { text: asText(text) }) },
    widgets: { instances: (widgetId: unknown) => call('widgets.instances', { widgetId: String(widgetId) }) },
  };
}

function passOn(method: string) {
  return (params?: CallParams) => call(method, params);
}

/**
 * Null and undefined become an empty text, not the words 'null' and 'undefined', while 0 and false
 * stay '0' and 'false'.
 */
function asText(value: unknown): string {
  return String(value ?? '');
}
