/*
 * Draws a plain page from the kind and the address query it is given: a heading, the query's pairs
 * as a list, and the window's start data as JSON once the bridge has answered. A kind not found in
 * the window texts gets a fallback title, and the title goes to the document as well.
 */
import { useEffect, useState } from 'react';
import { texts } from '../i18n/texts';
import { TitleBar } from '../shell/TitleBar';

const { windowKinds } = texts;

interface ItemPageProps {
  readonly kind: string | null;
  readonly query: URLSearchParams;
}

/** So far it tells what the window was opened for. */
export function ItemPage({ kind, query }: ItemPageProps) {
  const data = useStartData();
  const title = isKnown(kind) ? windowKinds[kind] : texts.unknownWindow;
  useEffect(() => {
    document.title = title;
  }, [title]);

  return (
    <div className="item-page">
      <TitleBar title={title} />
      <main>
        <h1>{title}</h1>
        <dl>
          {[...query].map(([name, value]) => (
            <div key={name}>
              <dt>{name}</dt>
              <dd>{value}</dd>
            </div>
          ))}
        </dl>
        {data !== undefined && <pre data-testid="start-data">{JSON.stringify(data, null, 2)}</pre>}
      </main>
    </div>
  );
}

function isKnown(kind: string | null): kind is keyof typeof windowKinds {
  return kind !== null && kind in windowKinds;
}

/** What was too large for the address. */
function useStartData(): unknown {
  const [data, setData] = useState<unknown>();
  // Asks on mount and not on later renders. An answer without success or data leaves the state
  // undefined, so the block of JSON stays away.
  useEffect(() => {
    appBridge.window
      .getInitData()
      .then((answer) => answer.success && answer.data !== undefined && setData(answer.data), console.error);
  }, []);
  return data;
}
