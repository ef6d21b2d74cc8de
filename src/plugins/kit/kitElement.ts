import type { PluginFrame } from '../window/pluginFrame';

export type KitElementBase = ReturnType<typeof createKitElementBase>;

/**
 * A window takes only elements that extend its own `HTMLElement`, so the classes are made anew for each. An element
 * builds its inner parts once and only changes their properties later: listeners, focus and typed text stay.
 */
export function createKitElementBase(frame: PluginFrame) {
  abstract class KitElement extends frame.HTMLElement {
    abstract draw(): void;

    connectedCallback(): void {
      this.draw();
    }

    attributeChangedCallback(): void {
      this.draw();
    }

    /** Gives the element its shadow tree, and answers the one part at its top. */
    build<Tag extends keyof HTMLElementTagNameMap>(tag: Tag, css: string): HTMLElementTagNameMap[Tag] {
      const root = this.attachShadow({ mode: 'open' });
      this.addPart(root, 'style').textContent = `${css}\n:host([hidden]), [hidden] { display: none; }`;
      return this.addPart(root, tag);
    }

    addPart<Tag extends keyof HTMLElementTagNameMap>(parent: Node, tag: Tag): HTMLElementTagNameMap[Tag] {
      return parent.appendChild(frame.document.createElement(tag));
    }

    /** The attribute's value, if it is one of these. */
    choose(attribute: string, values: readonly string[]): string | undefined {
      return values.find((value) => value === this.getAttribute(attribute));
    }

    /** The attribute's name, if it is there. */
    flag(attribute: string): string | undefined {
      return this.hasAttribute(attribute) ? attribute : undefined;
    }

    tell(type: string, detail?: object): void {
      this.dispatchEvent(new frame.CustomEvent(type, { detail, bubbles: true, composed: true }));
    }
  }
  return KitElement;
}

/** "pn-btn pn-btn-sm" from "pn-btn" and "sm". */
export function classNames(family: string, ...kinds: (string | undefined)[]): string {
  return [family, ...kinds.flatMap((kind) => (kind ? [`${family}-${kind}`] : []))].join(' ');
}

export const SIZES = ['sm', 'lg'] as const;
