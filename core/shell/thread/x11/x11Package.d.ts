/** The part of the package `x11` that this folder uses. Windows, atoms, fonts and cursors are numbers. */
declare module 'x11' {
  import type { EventEmitter } from 'node:events';

  /** Called once, with an error or with the answer. */
  export type Reply<Answer> = (error: Error | null | undefined, answer: Answer) => void;

  export interface PointerOrKeyEvent {
    readonly name: 'KeyPress' | 'KeyRelease' | 'ButtonPress';
    readonly wid: number;
    /** Of the key, or the number of the button. */
    readonly keycode: number;
    /**
     * The server's own clock in milliseconds, 32 bits wide: it starts again from 0 after about
     * 49.7 days.
     */
    readonly time: number;
    readonly rootx: number;
    readonly rooty: number;
    /** Modifiers and buttons that were down before. */
    readonly buttons: number;
  }

  export interface ShapeEvent {
    readonly name: 'ShapeNotify';
    readonly window: number;
    /**
     * Which of the window's shapes has changed, in the same numbering as `kind` in the requests of
     * `Shape`.
     */
    readonly kind: number;
    /** 0 when the window has its plain shape again. */
    readonly shaped: number;
  }

  // A check of `name` narrows the union, so a field such as `atom` can be read only after it. The
  // shape event calls its window `window`, not `wid`.
  export type Event =
    | PointerOrKeyEvent
    | {
        readonly name: 'CreateNotify';
        readonly parent: number;
        readonly wid: number;
        /**
         * True for windows such as menus and tooltips, which the window manager is to leave alone.
         */
        readonly overrideRedirect: boolean;
      }
    | {
        readonly name: 'ConfigureNotify';
        readonly wid: number;
        readonly width: number;
        readonly height: number;
      }
    | { readonly name: 'PropertyNotify'; readonly wid: number; readonly atom: number }
    | { readonly name: 'ReparentNotify'; readonly wid: number; readonly parent: number }
    | { readonly name: 'MapNotify' | 'UnmapNotify' | 'DestroyNotify'; readonly wid: number }
    | { readonly name: 'FocusIn' | 'FocusOut' }
    | { readonly name: 'MappingNotify' }
    | ShapeEvent
    | { readonly name: 'RRScreenChangeNotify'; readonly root: number };

  export interface Area {
    readonly x: number;
    readonly y: number;
    readonly width: number;
    readonly height: number;
  }

  export interface WindowAttributes {
    /**
     * Bits of `x11.eventMask`, joined with `|`. They replace what this client selected on the
     * window before, so a bit left out is no longer heard.
     */
    readonly eventMask?: number;
    readonly backgroundPixel?: number;
    readonly cursor?: number;
  }

  // Each part runs from 0 to 65535, not to 255.
  export interface Colour {
    readonly R: number;
    readonly G: number;
    readonly B: number;
  }

  export interface ClientMessage {
    readonly name: 'ClientMessage';
    readonly format: 32;
    readonly wid: number;
    readonly message_type: number;
    /**
     * Five numbers of 32 bits fill the message, as in the request to move or resize a window.
     */
    readonly data: readonly number[];
  }

  // Sent by hand when a window is withdrawn: the window manager must hear of it even if the window
  // was unmapped already and the server reports nothing.
  export interface UnmapMessage {
    readonly name: 'UnmapNotify';
    readonly event: number;
    readonly wid: number;
    readonly fromConfigure: false;
  }

  export interface ButtonMessage {
    readonly name: 'ButtonRelease';
    readonly wid: number;
    /** The number of the button. */
    readonly keycode: number;
    readonly x: number;
    readonly y: number;
    readonly rootx: number;
    readonly rooty: number;
  }

  export interface Shape {
    Rectangles(
      operation: number,
      kind: number,
      window: number,
      x: number,
      y: number,
      rectangles: readonly (readonly [x: number, y: number, width: number, height: number])[],
    ): void;
    SelectInput(window: number, isWanted: 0 | 1): void;
    /**
     * With 0 as the bitmap, setting a shape removes it, and the window is a plain rectangle again.
     */
    Mask(operation: number, kind: number, window: number, x: number, y: number, bitmap: number): void;
  }

  export interface Randr {
    SelectInput(window: number, mask: number): void;
    /**
     * Answers what the server already knows, without probing the outputs. The timestamp belongs in
     * the two requests below, which ask about this same configuration.
     */
    GetScreenResourcesCurrent(
      window: number,
      reply: Reply<{ readonly config_timestamp: number; readonly crtcs: readonly number[] }>,
    ): void;
    /**
     * A `mode` of 0 and no outputs mean that the controller drives no display.
     */
    GetCrtcInfo(
      crtc: number,
      timestamp: number,
      reply: Reply<Area & { readonly mode: number; readonly output: readonly number[] }>,
    ): void;
    GetOutputInfo(output: number, timestamp: number, reply: Reply<{ readonly name: string }>): void;
    GetOutputPrimary(window: number, reply: Reply<number>): void;
  }

  export interface Client extends EventEmitter<{ event: [Event]; error: [Error] }> {
    /** The socket: a server that dies does not always end it, but it closes in any case. */
    readonly stream: EventEmitter<{ close: [] }>;
    /**
     * The client chooses its ids: take one here first, then pass it to the request that creates
     * the window, font or cursor.
     */
    AllocID(): number;
    terminate(): void;
    require(extension: 'shape', reply: Reply<Shape>): void;
    require(extension: 'randr', reply: Reply<Randr>): void;

    CreateWindow(
      id: number,
      parent: number,
      x: number,
      y: number,
      width: number,
      height: number,
      border?: number,
      depth?: number,
      kind?: number,
      visual?: number,
      attributes?: WindowAttributes,
    ): void;
    ChangeWindowAttributes(window: number, attributes: WindowAttributes): void;
    GetWindowAttributes(window: number, reply: Reply<{ readonly mapState: number }>): void;
    DestroyWindow(window: number): void;
    /**
     * The server unmaps a mapped window for this and maps it again, so those two events don't
     * always mean that somebody hid it.
     */
    ReparentWindow(window: number, parent: number, x: number, y: number): void;
    MapWindow(window: number): void;
    UnmapWindow(window: number): void;
    RaiseWindow(window: number): void;
    ConfigureWindow(window: number, area: Partial<Area>): void;
    GetGeometry(window: number, reply: Reply<{ readonly width: number; readonly height: number }>): void;
    TranslateCoordinates(
      from: number,
      to: number,
      x: number,
      y: number,
      reply: Reply<{ readonly destX: number; readonly destY: number }>,
    ): void;

    /**
     * With `onlyIfExists`, a name that nobody has used yet answers 0 and not an error.
     */
    InternAtom(onlyIfExists: boolean, name: string, reply: Reply<number>): void;
    ChangeProperty(
      mode: number,
      window: number,
      name: number,
      type: number,
      format: 8 | 32,
      data: Buffer,
    ): void;
    DeleteProperty(window: number, name: number): void;
    /**
     * `offset` and `length` count units of four bytes, whatever the format. A property that is not
     * set answers with empty data.
     */
    GetProperty(
      remove: number,
      window: number,
      name: number,
      type: number,
      offset: number,
      length: number,
      reply: Reply<{ readonly data: Buffer }>,
    ): void;
    GetSelectionOwner(selection: number, reply: Reply<number>): void;
    SendEvent(
      target: number,
      propagate: boolean,
      eventMask: number,
      event: ClientMessage | UnmapMessage | ButtonMessage,
    ): void;

    QueryPointer(
      window: number,
      reply: Reply<{ readonly rootX: number; readonly rootY: number; readonly keyMask: number }>,
    ): void;
    /**
     * Takes effect only while exactly these modifiers are down. Caps Lock and Num Lock count too,
     * so each combination needs a grab of its own.
     */
    GrabButton(
      window: number,
      ownerEvents: boolean,
      eventMask: number,
      pointerMode: number,
      keyboardMode: number,
      confineTo: number,
      cursor: number,
      button: number,
      modifiers: number,
    ): void;
    /**
     * While one client holds the pointer, no other can grab it, so this comes before a window
     * manager is asked to take over a drag.
     */
    UngrabPointer(time: number): void;
    OpenFont(id: number, name: string): void;
    CreateGlyphCursor(
      id: number,
      font: number,
      maskFont: number,
      glyph: number,
      maskGlyph: number,
      front: Colour,
      back: Colour,
    ): void;

    /**
     * One list of key symbols for each key, from `firstKey` on. Keys 8 to 255 would need a count
     * of 248.
     */
    GetKeyboardMapping(firstKey: number, count: number, reply: Reply<readonly (readonly number[])[]>): void;
    /**
     * The reply brings an error when another client has already grabbed the same key with the same
     * modifiers.
     */
    GrabKey(
      window: number,
      ownerEvents: boolean,
      modifiers: number,
      key: number,
      pointerMode: number,
      keyboardMode: number,
      reply: Reply<void>,
    ): void;
    UngrabKey(window: number, key: number, modifiers: number): void;
    /** One bit for each key, set while it is down. */
    QueryKeymap(reply: Reply<Buffer>): void;
    GetInputFocus(reply: Reply<{ readonly focus: number }>): void;
  }

  export interface Server {
    readonly client: Client;
    readonly min_keycode: number;
    readonly max_keycode: number;
    readonly screen: readonly {
      readonly root: number;
      readonly pixel_width: number;
      readonly pixel_height: number;
    }[];
  }

  const x11: {
    /**
     * The client comes back at once, but the root window and the range of keys are known only with
     * the reply.
     */
    createClient(reply: Reply<Server>): Client;
    /**
     * A `kind` for CreateWindow: such a window gets input and can have a cursor, but shows nothing
     * and takes no background.
     */
    readonly InputOnly: number;
    readonly eventMask: {
      readonly KeyPress: number;
      readonly ButtonPress: number;
      readonly StructureNotify: number;
      readonly SubstructureNotify: number;
      readonly SubstructureRedirect: number;
      readonly PropertyChange: number;
      readonly FocusChange: number;
    };
  };
  export default x11;
}
