import { chatCompletions } from './formats/chatCompletions';
import { messagesFormat } from './formats/messagesFormat';
import type { WireFormat } from './formats/WireFormat';
import type { ModelDescription } from './types';

type ModelRuntime = Readonly<Record<ModelDescription['api'], WireFormat>>;

let loading: Promise<ModelRuntime> | undefined;

/** The providers' clients are slow to load, so that waits for the first request. */
export function loadModelRuntime(): Promise<ModelRuntime> {
  loading ??= load();
  return loading;
}

/** Elsewhere only their types may be imported: the bundler would move a plain import to the program's start. */
async function load(): Promise<ModelRuntime> {
  const [{ OpenAI }, { _iterSSEMessages }, { Anthropic }, { Stream }] = await Promise.all([
    import('openai'),
    import('openai/core/streaming'),
    import('@anthropic-ai/sdk'),
    import('@anthropic-ai/sdk/core/streaming'),
  ]);
  return {
    'openai-completions': chatCompletions(OpenAI, (response) =>
      _iterSSEMessages(response, new AbortController()),
    ),
    'anthropic-messages': messagesFormat(Anthropic, (response) => Stream.rawEvents(response)),
  };
}
