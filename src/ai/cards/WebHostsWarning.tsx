import { useEffect, useState } from 'react';
import { applyNoteEdits } from '../../../common/chat/applyNoteEdits';
import type { ToolArguments } from '../../../common/types/ai/conversation';
import { getNoteByIdApi } from '../../api/notes';
import { CardLine } from './parts/cardParts';

interface WebHostsWarningProps {
  /** Texts that are new as a whole. Each is read by itself, or a fence that one leaves open would hide the next. */
  readonly texts?: readonly string[];
  /** In place of it: the arguments of a change to a note. */
  readonly edit?: ToolArguments;
  /** The reply's other changes to that note: one can add a "!" and the next the link behind it. */
  readonly otherEdits?: readonly ToolArguments[];
}

/** A steered model can put the words of other notes into the address of a picture, which showing it then sends off. */
export function WebHostsWarning({ texts, edit, otherEdits }: WebHostsWarningProps) {
  // While its reply grows, a card comes anew with each piece, and is the same.
  const request = JSON.stringify({ texts, edit, otherEdits });
  const [hosts, setHosts] = useState<readonly string[]>([]);
  useEffect(() => {
    let isWanted = true;
    findHosts(JSON.parse(request)).then(
      (found) => isWanted && setHosts(found),
      (error) => console.warn('检查网络图片失败:', error),
    );
    return () => {
      isWanted = false;
    };
  }, [request]);
  if (hosts.length === 0) return null;
  return (
    <div ref={tellOfLoad}>
      <CardLine tone="warning">
        {`内容里有网络图片或录音，显示时会连接 ${hosts.join('、')}，并把地址里的文字发给对方。`}
      </CardLine>
    </div>
  );
}

/** It comes late, like a picture. By this the list of messages stays at its end, where the card's buttons are. */
function tellOfLoad(line: HTMLElement | null): void {
  line?.dispatchEvent(new Event('load'));
}

async function findHosts({
  texts = [],
  edit,
  otherEdits = [],
}: WebHostsWarningProps): Promise<readonly string[]> {
  // The notes' renderer is large, and conversations do without it.
  const { addedWebHosts } = await import('../../richtext/addedWebHosts');
  if (!edit) return unique(texts.flatMap((text) => addedWebHosts('', text)));
  const note = await getNoteByIdApi(Number(edit.id)).catch(() => null);
  const stored = note?.content ?? '';
  const beginnings = [stored, otherEdits.reduce(textAfter, stored)];
  return unique(beginnings.flatMap((before) => addedWebHosts(before, textAfter(before, edit))));
}

function unique(hosts: readonly string[]): readonly string[] {
  return [...new Set(hosts)];
}

function textAfter(before: string, { content, edits, append }: ToolArguments): string {
  if (typeof content === 'string') return content;
  try {
    return applyNoteEdits(before, { edits, append }).content;
  } catch {
    return before; // It changes other fields alone, or no longer fits and will be refused.
  }
}
