/**
 * The building blocks of the bridge table: what a member of `appBridge` can be, and the types that pages and
 * handlers read from it. A member names its channel once; everything else follows from the table.
 */

// Any function fits here; `never` arguments keep the concrete signature of each member intact.
type AnyFunction = (...args: never[]) => unknown;

/** Sends its arguments on its channel and settles with the handler's answer. */
export interface RequestMember<Channel extends string = string, Page = unknown, Handler = Page> {
  readonly kind: 'request';
  readonly channel: Channel;
  /** Names under which the arguments travel as one record. Without it they travel as they are. */
  readonly pack?: readonly string[];
  /** Answered even while another process holds the database. */
  readonly asks?: true;
  /** Carry types only; no value ever stands here. */
  readonly page?: Page;
  readonly handler?: Handler;
}

/** Subscribes a callback to an event of the core and answers the function that ends the subscription. */
export interface ListenerMember<Channel extends string = string, Payload = unknown> {
  readonly kind: 'listener';
  readonly channel: Channel;
  readonly payload?: Payload;
}

/** A one-way message from a page. */
export interface SendMember<Channel extends string = string, Message = unknown> {
  readonly kind: 'send';
  readonly channel: Channel;
  readonly message?: Message;
}

export type Member = RequestMember | ListenerMember | SendMember;

/** `request('note:create')<(note: NewNote) => ResultEnvelope<NoteRecord>>()`: first the channel, then its types. */
export const request = requestMaker();
/** A request that writes nothing into the database, or waits for it by itself. */
export const ask = requestMaker(true);

function requestMaker(asks?: true) {
  return <Channel extends string>(channel: Channel, pack?: readonly string[]) =>
    <Page extends AnyFunction, Handler = Page>(): RequestMember<Channel, Page, Handler> => {
      return { kind: 'request', channel, pack, asks };
    };
}

export function listener<Channel extends string>(channel: Channel) {
  return <Payload>(): ListenerMember<Channel, Payload> => ({ kind: 'listener', channel });
}

export function send<Channel extends string>(channel: Channel) {
  return <Message>(): SendMember<Channel, Message> => ({ kind: 'send', channel });
}

/** All members of a table, however deep they stand, as one union. */
export type MembersOf<Table> = Table extends Member
  ? Table
  : { [Key in keyof Table]: MembersOf<Table[Key]> }[keyof Table];

export type Table = { readonly [name: string]: Member | Table };

export function isMember(entry: Member | Table): entry is Member {
  return typeof entry.kind === 'string';
}

/** All of a table, however deep they stand. */
export function requestsOf(entry: Member | Table): readonly RequestMember[] {
  if (!isMember(entry)) return Object.values(entry).flatMap(requestsOf);
  return entry.kind === 'request' ? [entry] : [];
}

type Settled<Signature> = Signature extends (...args: infer Args) => infer Answer
  ? (...args: Args) => Promise<Awaited<Answer>>
  : never;

/** The table as a page sees it: functions in place of member descriptions. */
export type PageFace<Table> =
  Table extends RequestMember<string, infer Page, unknown>
    ? Settled<Page>
    : Table extends ListenerMember<string, infer Payload>
      ? (callback: (payload: Payload) => void) => () => void
      : Table extends SendMember<string, infer Message>
        ? (message: Message) => void
        : { readonly [Key in keyof Table]: PageFace<Table[Key]> };
