import { post } from './host';

/** The page hears nothing that is pressed here, and its keys are to work all the same. */
export function passKeysOn(): void {
  const pass = ({ key, code, ctrlKey, shiftKey, altKey, metaKey, repeat }: KeyboardEvent) => {
    if (repeat || !(ctrlKey || metaKey)) return;
    post({ type: 'key', press: { key, code, ctrlKey, shiftKey, altKey, metaKey } });
  };
  addEventListener('keydown', pass, true);
}
