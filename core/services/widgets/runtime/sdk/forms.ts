import { keepDocument } from '../../../../../common/keepDocument';

/** A form can't be sent from here, and trying to would take the document away. The widget hears of it all the same. */
export function stayOnForms(): void {
  // After the widget's own listeners.
  addEventListener('submit', keepDocument);
  HTMLFormElement.prototype.submit = () => {};
}
