/*
 * Draws the strip at the top of the window: a pin button, the title and, unless the root element's
 * data-frame is "system", the minimize, maximize and close buttons. Clicks go out through
 * appBridge. The pinned state comes back into one React state by three ways: a question on mount,
 * a change subscription and the answer to a toggle.
 */
import { useEffect, useState } from 'react';
import { useI18n } from '../i18n/translate';
import { PinIcon, WindowIcon } from './icons';
import './TitleBar.css';

/** Moves the window, and holds its buttons where the system draws none. */
export function TitleBar({ title }: { readonly title: string }) {
  const { t } = useI18n();
  const [isPinned, togglePinned] = usePinned();
  const hasOwnFrame = document.documentElement.dataset.frame !== 'system';
  const pinLabel = t(isPinned ? 'toolbar.windowButtons.unpin' : 'toolbar.windowButtons.pin');

  return (
    <header className="title-bar">
      <div className="title-bar-left">
        <button
          type="button"
          className="pin-button"
          aria-label={pinLabel}
          aria-pressed={isPinned}
          title={pinLabel}
          onClick={togglePinned}
        >
          <PinIcon />
        </button>
      </div>
      <span className="title-bar-title">{title}</span>
      {hasOwnFrame && (
        <div className="window-buttons">
          <WindowButton name="minimize" />
          <WindowButton name="maximize" />
          <WindowButton name="close" />
        </div>
      )}
    </header>
  );
}

function WindowButton({ name }: { readonly name: 'minimize' | 'maximize' | 'close' }) {
  const { t } = useI18n();
  const label = t(`toolbar.windowButtons.${name}`);
  const press = () => {
    // The name picks the bridge method as well as the label, the class and the icon, so a further
    // button needs an entry in each of them.
    appBridge.window[name]().catch((error) => console.error(error));
  };
  return (
    <button
      type="button"
      className={`window-button window-button-${name}`}
      aria-label={label}
      title={label}
      onClick={press}
    >
      <WindowIcon name={name} />
    </button>
  );
}

/** Whether the window stays on top of the others, also when something else changed that. */
function usePinned(): readonly [boolean, () => void] {
  const [isPinned, setPinned] = useState(false);

  useEffect(() => {
    // The answer can come after unmounting, when unsubscribing no longer helps; the flag then
    // drops it.
    let isMounted = true;
    const unsubscribe = appBridge.window.onAlwaysOnTopChanged(setPinned);
    // A failed question is passed over, and the pin keeps the state it has, which is false at
    // first.
    appBridge.window.isAlwaysOnTop().then(
      (answer) => isMounted && setPinned(answer),
      () => {},
    );
    return () => {
      isMounted = false;
      unsubscribe();
    };
  }, []);

  const toggle = () => {
    // The state follows the bridge's answer and not the click, so a failed toggle leaves the
    // button as it was.
    appBridge.window.toggleAlwaysOnTop().then(setPinned, (error) => console.error(error));
  };
  return [isPinned, toggle];
}
