// What the extension finds in the browser, as far as it uses it.

/** There in a page once the files of `vendor` have run in it. */
declare const articles: {
  isBlock(part: Element): boolean;
  settleHtml(
    page: ParentNode,
    options: { document: Document; base: string; draw(drawing: Element): string | undefined },
  ): void;
  toPicture(svg: string): string;
  standAlone(drawing: Element, ground: string): void;
  readonly LEAST_WITH_WORDS: number;
  readonly MISSING_PICTURE: string;
  toAbsolute(address: string, base: string): string;
  extractArticle(page: Document, Extractor: typeof Readability, address: string): ReturnType<Reader['parse']>;
};
declare var pictures: {
  numberDrawings(): () => void;
  draw(drawing: Element): string | undefined;
  take(html: string): Promise<string>;
};
declare const Readability: typeof import('@mozilla/readability').Readability;
type Reader = import('@mozilla/readability').Readability;

type ClipKind = import('../common/types/plugins/clip').ClipKind;

/** What the user asked for. */
interface ClipOrder {
  readonly tabId: number;
  readonly kind: ClipKind;
  /**
   * The popup sends no such object: it names the kind `selection` and leaves this out.
   */
  readonly selection?: ClickedSelection;
  /**
   * An empty string is possible. The popup sends it when the field still holds the tab's own
   * title.
   */
  readonly title?: string;
  /**
   * The text of the field as typed, not a list. `tagField.js` parts it at `,` and `，`, and usually
   * leaves one at the end.
   */
  readonly tags?: string;
}

/** What the browser tells of the selection that was clicked. */
interface ClickedSelection {
  readonly text: string;
  /** None is the page itself. */
  readonly frameId?: number;
}

/** What the user is told. */
interface Outcome {
  readonly tone: 'success' | 'notice' | 'error';
  readonly text: string;
  /**
   * The popup branches on it: `NOT_RUNNING` shows the retry form, `UNAUTHORIZED` shows the pairing
   * form and softens the tone to a notice.
   */
  readonly code?: string;
}

declare namespace chrome {
  interface Tab {
    readonly id?: number;
    /**
     * Chrome leaves it out where the extension may not read the tab. The popup then takes the page
     * for one that cannot be clipped.
     */
    readonly url?: string;
    readonly title?: string;
  }
  interface Click {
    readonly selectionText?: string;
    readonly frameId?: number;
  }
  interface Target {
    readonly tabId: number;
    readonly frameIds?: readonly number[];
  }
  interface Event<Listener> {
    addListener(listener: Listener): void;
  }

  const runtime: {
    readonly onInstalled: Event<() => void>;
    /**
     * The listener has to return a literal `true`. Chrome otherwise closes the channel once the
     * listener returns, and an answer given later would be lost.
     */
    readonly onMessage: Event<
      (order: ClipOrder, sender: unknown, answer: (outcome: Outcome) => void) => true
    >;
    sendMessage(order: ClipOrder): Promise<Outcome>;
    getPlatformInfo(): Promise<unknown>;
    reload(): void;
  };
  const tabs: {
    query(filter: { active: boolean; currentWindow: boolean }): Promise<Tab[]>;
  };
  const storage: {
    readonly local: {
      /**
       * A key that was never stored is absent from the result, hence both are optional. An absent
       * `running` differs from any installed version, even from an empty one, so `isOutdated` then
       * says yes.
       */
      get(key: 'token' | 'running'): Promise<{ readonly token?: string; readonly running?: string }>;
      /**
       * Chrome merges the values into what is stored, so writing `running` leaves `token` alone.
       */
      set(values: { token: string } | { running: string }): Promise<void>;
    };
  };
  const contextMenus: {
    readonly onClicked: Event<(click: Click, tab?: Tab) => void>;
    create(entry: { id: string; title: string; contexts: string[]; documentUrlPatterns: string[] }): void;
  };
  const scripting: {
    executeScript(script: { target: Target; files: string[] }): Promise<unknown>;
    /**
     * Chrome sends the function to the page as source text, so it cannot use variables from around
     * it. All that it needs has to come through `args`, which are typed by its parameters.
     */
    executeScript<Args extends unknown[], Result>(script: {
      target: Target;
      func: (...args: Args) => Result;
      args: Args;
    }): Promise<{ readonly result?: Awaited<Result> | null }[]>;
  };
}
