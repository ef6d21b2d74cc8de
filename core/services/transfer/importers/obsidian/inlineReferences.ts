import { mimeOfName } from '../../../documents/textUtils';
import { readPlace } from '../../../externalFiles/localImages';
import { changeOutsideCode } from '../../outsideCode';

/** `[image1]: <data:…>`, with an optional title. */
const DEFINITION =
  /^ {0,3}\[([^[\]\n]+)\]:[ \t]*(<[^<>\n]+>|[^\s<]\S*)([ \t]+(?:"(?:\\.|[^"\\\n])*"|'(?:\\.|[^'\\\n])*'))?[ \t]*(?:\n|$)/gm;
const DATA = /^<?data:image\//i;
const PICTURE = /!\[([^[\]]*)\](?:\[([^[\]\n]*)\])?(?!\()/g;

/** Some programs name the pictures of a text at its end, or put their data there. Only where they are shown are they stored. */
export async function inlineReferences(text: string): Promise<string> {
  if (!/^ {0,3}\[[^[\]\n]+\]:/m.test(text)) return text;
  return changeOutsideCode(text, (visible) => {
    const targets = new Map(
      [...visible.matchAll(DEFINITION)].flatMap(([, name = '', target = '', title = '']) =>
        isStoredHere(target) ? [[toKey(name), { target, title }]] : [],
      ),
    );
    const used = new Set<string>();
    const inlined = visible.replace(PICTURE, (picture, label: string, name?: string) => {
      const key = toKey(name || label);
      const found = targets.get(key);
      if (!found) return picture;
      used.add(key);
      return `![${name ? label : ''}](${found.target}${found.title})`;
    });
    return inlined.replace(DEFINITION, (line, name: string, target: string) =>
      DATA.test(target) && used.has(toKey(name)) ? '' : line,
    );
  });
}

function isStoredHere(target: string): boolean {
  const place = readPlace(target);
  return DATA.test(target) || (place !== null && mimeOfName(place) !== null);
}

function toKey(name: string): string {
  return name.trim().toLowerCase();
}
