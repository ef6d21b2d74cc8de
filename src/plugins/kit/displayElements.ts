import { ALERT_CSS, CARD_CSS, SPINNER_CSS } from './controlCss';
import { classNames, type KitElementBase, SIZES } from './kitElement';
import { FONT, STATES, space } from './tokens';

// The space below the title belongs to what fills its slot: a card without a title has none.
const CARD_STYLE = `${CARD_CSS}
:host { display: block; font-family: ${FONT}; }
.pn-card-title::slotted(*) { display: block; margin: 0 0 ${space(2)}; font: inherit; }`;

export const defineCard = (Base: KitElementBase): CustomElementConstructor =>
  class KitCardElement extends Base {
    static observedAttributes = ['hover', 'padding'];
    readonly #card = this.build('div', CARD_STYLE);
    readonly #body = this.addPart(this.#card, 'div');

    constructor() {
      super();
      Object.assign(this.addPart(this.#body, 'slot'), { name: 'title', className: 'pn-card-title' });
      this.addPart(this.#body, 'slot').className = 'pn-card-description';
    }

    draw(): void {
      this.#card.className = classNames('pn-card', this.flag('hover'));
      this.#body.className = classNames('pn-card-body', this.choose('padding', SIZES));
    }
  };

export const defineAlert = (Base: KitElementBase): CustomElementConstructor =>
  class KitAlertElement extends Base {
    static observedAttributes = ['variant'];
    readonly #alert = this.build('div', `${ALERT_CSS}\n:host { display: block; }`);

    constructor() {
      super();
      this.addPart(this.#alert, 'slot');
    }

    draw(): void {
      this.#alert.className = classNames('pn-alert', this.choose('variant', STATES) ?? 'info');
    }
  };

export const defineSpinner = (Base: KitElementBase): CustomElementConstructor =>
  class KitSpinnerElement extends Base {
    static observedAttributes = ['size'];
    readonly #ring = this.build('div', `${SPINNER_CSS}\n:host { display: inline-flex; }`);

    draw(): void {
      this.#ring.className = classNames('pn-spinner', this.choose('size', SIZES));
    }
  };
