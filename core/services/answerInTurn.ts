import { getInstance } from '../dao/DatabaseManager';

/** By the names of channels, of the calls of widgets and plugins, and of tools. */
const ASKS =
  /(^|[:.])(ai_chat|ai-usage|cancel|chat|compose|config$|data\.(collections|get|query)|export|fetch|find|get|instances|is-|isA|list|open|query|read|scan|search|select-|stats|status|request$|rpc$|test|versions?$)|-(cancel|get|instances|list|overview|preview|streams)$/;
/** Their requests have nothing to do with the database. */
const ELSEWHERE =
  /^(app|attachments|audio|db|external-file|image|log|mcp|network|system|ui|whiteboard|window)[:.](?!set-file-types$)/;
/** A question waits where it can be stopped. */
const WAITS_ITSELF = /^ai:session-(retry|send)$/;

/**
 * Answers a request by its name: at once, or as soon as no other process holds the database. What only asks never waits.
 * A name that is wrongly taken for one that writes costs nothing, but in those seconds.
 */
export function answerInTurn<Answer>(name: string, answer: () => Answer): Answer | Promise<Awaited<Answer>> {
  if ([ASKS, ELSEWHERE, WAITS_ITSELF].some((names) => names.test(name))) return answer();
  return getInstance().whenWritable(answer, { isWatched: true });
}
