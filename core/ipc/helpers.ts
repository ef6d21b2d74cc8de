import type { RequestChannel } from '../../common/bridge';
import type { Failure } from '../../common/types/result';
import { orFailure } from '../services/attempt';
import { type AnyHandler, getShell, type Handler, type Sender } from '../shell';

/** A channel with its handler. A handler that answers another shape than the channel promises does not compile. */
export type HandlerEntry<Channel extends RequestChannel = RequestChannel> = {
  [Name in Channel]: { readonly channel: Name; readonly handler: Handler<Name> };
}[Channel];

export function registerIpcHandlers(entries: readonly HandlerEntry[]): void {
  for (const entry of entries) register(entry);
}

function register<Channel extends RequestChannel>(entry: HandlerEntry<Channel>): void {
  getShell().channels.handle(entry.channel, entry.handler);
}

type AnyMethod = (...args: never[]) => unknown;
type MethodOf<Service> = {
  [Name in keyof Service]: Service[Name] extends AnyMethod ? Name : never;
}[keyof Service];

/** The handler that a service's method makes: the page's arguments go in, the method's answer comes out. */
type MethodHandler<Method, Otherwise = never> = Method extends (...args: infer Args) => infer Answer
  ? (sender: Sender, ...args: Args) => Promise<Awaited<Answer> | Otherwise>
  : never;

/** Passes a request on to a method of a service. What the method throws fails the request. */
export function createServicePassthroughHandler<Service, Name extends MethodOf<Service>>(
  getService: () => Service | undefined,
  methodName: Name,
): MethodHandler<Service[Name]>;
export function createServicePassthroughHandler(getService: ServiceGetter, methodName: string) {
  return passTo(getService, methodName);
}

/** Like a pass-through handler, but what the method throws is logged and answered as a failure. */
export function createTryCatchHandler<
  Services,
  ServiceName extends keyof Services,
  Name extends MethodOf<NonNullable<Services[ServiceName]>>,
>(
  services: Services,
  serviceName: ServiceName,
  methodName: Name,
  errorMsg: string,
): MethodHandler<NonNullable<Services[ServiceName]>[Name], Failure>;
export function createTryCatchHandler(
  services: { readonly [name: string]: UntypedService | undefined },
  serviceName: string,
  methodName: string,
  errorMsg: string,
) {
  const pass = passTo(() => services[serviceName], methodName);
  return (sender: Sender, ...args: unknown[]) => orFailure(`${errorMsg}:`, () => pass(sender, ...args));
}

/** Which method of a service answers which channel. Only methods with the channel's arguments and answer fit. */
export type PassthroughTable<Service> = {
  readonly [Channel in RequestChannel]?: {
    [Name in MethodOf<Service>]: MethodHandler<Service[Name]> extends Handler<Channel> ? Name : never;
  }[MethodOf<Service>];
};

export function createPassthroughEntries<Service>(
  getService: () => Service | undefined,
  table: PassthroughTable<Service>,
): readonly HandlerEntry[];
export function createPassthroughEntries(
  getService: ServiceGetter,
  table: Readonly<Record<string, string | undefined>>,
): readonly { readonly channel: string; readonly handler: AnyHandler }[] {
  return Object.entries(table).flatMap(([channel, methodName]) =>
    methodName ? [{ channel, handler: passTo(getService, methodName) }] : [],
  );
}

// At run time a page may send anything; the signatures above tell callers what is legal.
interface UntypedService {
  readonly [method: string]: ((...args: unknown[]) => unknown) | undefined;
}
type ServiceGetter = () => UntypedService | undefined;

/** Handlers are registered before the services exist, so the service is looked up at each request. */
function passTo(getService: ServiceGetter, methodName: string) {
  return async (_sender: Sender, ...args: unknown[]): Promise<unknown> => {
    const service = getService();
    const method = service?.[methodName];
    if (!method) throw new Error('服务尚未初始化，请稍后重试');
    return method.apply(service, args);
  };
}
