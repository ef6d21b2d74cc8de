/*
 * Two separate gates decide on channel names. Requests pass by exact name or by prefix, events by
 * a fixed table or by one pattern, so a prefix admitted for requests opens no event. Both gates
 * accept any value and narrow it to a string.
 */
import type { WindowOrders } from './namespaces/genericEvents';

/** What the members of `appBridge` that take a channel's name from the page let through. The name alone decides. */

export const INVOKE_ALLOWLIST: ReadonlySet<string> = new Set([
  'todo:toggleComplete',
  'google-calendar:get-config',
  'google-calendar:get-status',
  'google-calendar:save-config',
  'google-calendar:list-calendars',
  'google-calendar:start-auth',
  'google-calendar:disconnect',
  'google-calendar:sync',
  'caldav:get-config',
  'caldav:get-status',
  'caldav:save-config',
  'caldav:test-connection',
  'caldav:sync',
  'proxy:get-config',
  'proxy:save-config',
  'proxy:test',
  'mem0:is-available',
  'mem0:stats',
  'mem0:get',
  'mem0:search',
  'mem0:delete',
  'mem0:clear',
  'mem0:cleanup',
  'mem0:migrate-historical',
  'data:import-obsidian-vault',
  'data:export-to-obsidian',
  'data:get-importer-config',
  'data:update-importer-config',
  'data:get-exporter-config',
  'data:update-exporter-config',
  'data:get-available-importers-exporters',
]);

/**
 * The colon is part of each prefix, which keeps out the bare `note`. `as const` keeps the literal
 * texts; without it `AdmittedChannel` would widen to any string.
 */
export const INVOKE_ALLOWED_PREFIXES = [
  'note:',
  'conversation:',
  'tag:',
  'tags:',
  'todo:',
  'setting:',
  'sync:',
  'data:',
  'proxy:',
  'mem0:',
  'caldav:',
  'google-calendar:',
] as const;

/** The names that `invoke` lets through. Any other channel is reached by its own member of the bridge. */
export type AdmittedChannel = `${(typeof INVOKE_ALLOWED_PREFIXES)[number]}${string}`;

/**
 * A record in place of a list, because the compiler then demands an entry for each key of
 * `WindowOrders`. Only the keys are read.
 */
const LEGACY_EVENTS: Readonly<Record<keyof WindowOrders | 'todo:changed' | 'system-theme-changed', true>> = {
  'create-new-note': true,
  'create-new-todo': true,
  'open-settings': true,
  'quick-input': true,
  'todo:focus': true,
  'todo:changed': true,
  'system-theme-changed': true,
};

export function isRequestAdmitted(channel: unknown): channel is string {
  if (typeof channel !== 'string') return false;
  return (
    INVOKE_ALLOWLIST.has(channel) || INVOKE_ALLOWED_PREFIXES.some((prefix) => channel.startsWith(prefix))
  );
}

export function isLegacyEvent(channel: unknown): channel is string {
  // `in` would also find inherited names such as `toString`.
  return typeof channel === 'string' && Object.hasOwn(LEGACY_EVENTS, channel);
}

export function isEventAdmitted(channel: unknown): channel is string {
  // The anchors make the pattern cover the whole name, and `+` demands something after the hyphen:
  // `obsidian-` fails, `obsidian-import-started` passes.
  return isLegacyEvent(channel) || (typeof channel === 'string' && /^obsidian-[a-z-]+$/.test(channel));
}
