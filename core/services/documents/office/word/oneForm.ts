const TAG =
  /<(\/?)(mc:AlternateContent|mc:Choice|mc:Fallback|w:drawing|w:txbxContent)(?=[\s/>])[^>]*?(\/?)>/g;
const TEXT = /<[wm]:t[\s>]/;
const PICTURE = /<(?:a:blip|v:imagedata)\s/;

interface Holder {
  readonly name: string;
  readonly start: string;
  readonly parts: (string | Holder)[];
}

/**
 * A part of a Word file without what stands there twice, for newer and for older programs. The library reads text boxes
 * only in the older form, so one that has no other gets it.
 */
export function oneForm(part: string): string {
  const root: Holder = { name: '', start: '', parts: [] };
  const open = [root];
  let end = 0;
  for (const { 0: tag, 1: closing, 2: name = '', 3: empty, index } of part.matchAll(TAG)) {
    const holder = open.at(-1) ?? root;
    holder.parts.push(part.slice(end, index));
    end = index + tag.length;
    if (closing) {
      if (holder.name === name) open.pop();
      continue;
    }
    const inner = { name, start: tag, parts: [] };
    holder.parts.push(inner);
    if (!empty) open.push(inner);
  }
  open.at(-1)?.parts.push(part.slice(end));
  return writeParts(root);
}

function writeParts({ parts }: Holder): string {
  return parts.map((part) => (typeof part === 'string' ? part : write(part))).join('');
}

function write(holder: Holder): string {
  const { name, start } = holder;
  if (start.endsWith('/>')) return start;
  if (name === 'mc:AlternateContent') return writeBest(holder);
  const boxes = name === 'w:drawing' ? findBoxes(holder) : [];
  if (boxes.length > 0) return `<w:pict>${boxes.map(write).join('')}</w:pict>`;
  return `${start}${writeParts(holder)}</${name}>`;
}

/** The form for older programs, unless only another one holds the text or the picture. */
function writeBest(content: Holder): string {
  const inOrder = findHolders(content).map(writeParts);
  const forms = [...inOrder.slice(-1), ...inOrder];
  return forms.find((form) => TEXT.test(form)) ?? forms.find((form) => PICTURE.test(form)) ?? forms[0] ?? '';
}

function findBoxes(holder: Holder): Holder[] {
  return findHolders(holder).flatMap((inner) =>
    inner.name === 'w:txbxContent' ? [inner] : findBoxes(inner),
  );
}

function findHolders({ parts }: Holder): Holder[] {
  return parts.filter((part) => typeof part !== 'string');
}
