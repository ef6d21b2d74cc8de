import type { messagesEnUS } from './messagesEnUS';

/** The dotted keys of all leaves of one kind. */
type KeysOf<Node, Leaf, Path extends string = ''> = {
  [Name in keyof Node & string]: Node[Name] extends Leaf
    ? `${Path}${Name}`
    : Node[Name] extends string | readonly string[]
      ? never
      : KeysOf<Node[Name], Leaf, `${Path}${Name}.`>;
}[keyof Node & string];

// Of the English bundle: what it has, the Chinese one has as well.
export type TextKey = KeysOf<typeof messagesEnUS, string>;
export type ListKey = KeysOf<typeof messagesEnUS, readonly string[]>;
