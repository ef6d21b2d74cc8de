import { BUTTON_CSS, CHIP_CSS, INPUT_CSS } from './controlCss';
import { classNames, type KitElementBase, SIZES } from './kitElement';
import { STATES } from './tokens';

const BUTTON_STYLE = `${BUTTON_CSS}
:host { display: inline-block; }
:host([block]) { display: block; }
.pn-btn:active:not(:disabled) { transform: translateY(1px); }
.pn-btn:disabled { pointer-events: auto; }`;

export const defineButton = (Base: KitElementBase): CustomElementConstructor =>
  class KitButtonElement extends Base {
    static observedAttributes = ['variant', 'size', 'disabled', 'block', 'icon'];
    readonly #button = this.build('button', BUTTON_STYLE);

    constructor() {
      super();
      this.addPart(this.#button, 'slot');
      this.#button.addEventListener('click', (originalEvent) => {
        if (!this.hasAttribute('disabled')) this.tell('pn-click', { originalEvent });
      });
    }

    draw(): void {
      const variant = this.choose('variant', ['secondary', 'outlined', 'text']) ?? 'primary';
      const shape = [this.choose('size', SIZES), this.flag('block'), this.flag('icon')];
      this.#button.className = classNames('pn-btn', variant, ...shape);
      this.#button.disabled = this.hasAttribute('disabled');
    }
  };

export const defineInput = (Base: KitElementBase): CustomElementConstructor =>
  class KitInputElement extends Base {
    static observedAttributes = ['value', 'placeholder', 'type', 'disabled', 'error'];
    readonly #field = this.build('input', `${INPUT_CSS}\n:host { display: block; }`);

    constructor() {
      super();
      this.#field.addEventListener('input', () => {
        this.setAttribute('value', this.value);
        this.tell('pn-input', { value: this.value });
      });
      this.#field.addEventListener('change', () => this.tell('pn-change', { value: this.value }));
      this.#field.addEventListener('focus', () => this.tell('pn-focus'));
      this.#field.addEventListener('blur', () => this.tell('pn-blur'));
    }

    get value(): string {
      return this.#field.value;
    }

    set value(text: string) {
      this.setAttribute('value', text);
    }

    draw(): void {
      const field = this.#field;
      const type = this.getAttribute('type') || 'text';
      const text = this.getAttribute('value') ?? '';
      field.className = classNames('pn-input', this.flag('error'));
      field.placeholder = this.getAttribute('placeholder') ?? '';
      field.disabled = this.hasAttribute('disabled');
      // Writing what is already there would move the caret.
      if (field.type !== type) field.type = type;
      if (field.value !== text) field.value = text;
    }
  };

const CHIP_STYLE = `${CHIP_CSS}
:host { display: inline-block; }
button {
  width: 18px; height: 18px; padding: 0; border: none; border-radius: 50%; background: none;
  color: inherit; font: inherit; font-size: 16px; line-height: 1; opacity: 0.7; cursor: pointer;
}
button:hover { opacity: 1; }`;

export const defineChip = (Base: KitElementBase): CustomElementConstructor =>
  class KitChipElement extends Base {
    static observedAttributes = ['variant', 'deletable'];
    readonly #chip = this.build('span', CHIP_STYLE);
    readonly #remover = this.addPart(this.#chip, 'button');

    constructor() {
      super();
      this.addPart(this.#chip, 'slot');
      this.#remover.textContent = '×';
      this.#remover.setAttribute('aria-label', '删除');
      this.#remover.addEventListener('click', () => this.tell('pn-delete'));
    }

    draw(): void {
      this.#chip.className = classNames('pn-chip', this.choose('variant', ['primary', ...STATES]));
      if (this.hasAttribute('deletable')) this.#chip.append(this.#remover);
      else this.#remover.remove();
    }
  };
