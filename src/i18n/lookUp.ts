/** A text, a list of texts, or a namespace that holds more of them by name. */
export type Message = string | readonly string[] | MessageNamespace;
export interface MessageNamespace {
  readonly [name: string]: Message;
}

/** Values for the placeholders of a text. `returnObjects` asks for a list or namespace as it stands. */
export interface MessageParameters {
  readonly [name: string]: string | number | boolean;
}

/** Finds the text of a dotted key. A key without a text is shown itself, so that screens always have one. */
export function lookUp(messages: MessageNamespace, key: string, parameters: MessageParameters = {}): Message {
  if (key === '') return '';

  const message = find(messages, key);
  if (message === undefined) {
    console.warn(`Translation key not found: ${key}`);
    return key;
  }
  if (typeof message === 'string') return interpolate(message, parameters);
  if (parameters.returnObjects === true) return message;
  console.warn(`Translation value is not a string: ${key}`);
  return key;
}

function find(messages: MessageNamespace, key: string): Message | undefined {
  let node: Message | undefined = messages;
  for (const name of key.split('.')) {
    if (node === undefined || typeof node === 'string') return undefined;
    node = memberOf(node, name);
  }
  return node;
}

/** What was written into the bundle, and not `constructor`, nor the `length` of a list. */
function memberOf(node: MessageNamespace | readonly string[], name: string): Message | undefined {
  const member = Object.getOwnPropertyDescriptor(node, name);
  return member?.enumerable ? member.value : undefined;
}

/** One parameter after the other: a value may bring in the placeholder of a later one. */
function interpolate(text: string, parameters: MessageParameters): string {
  let result = text;
  for (const [name, value] of Object.entries(parameters)) {
    // A function, because "$&" and its like have a meaning in a replacement text.
    if (name !== 'returnObjects') result = result.replaceAll(`{${name}}`, () => String(value));
  }
  return result;
}
