import { protectCodeAndMath } from '../../markdown/normalise/protectCodeAndMath';
import { addedWebHosts } from '../../richtext/addedWebHosts';
import { replaceMarkdownLinks } from '../../utils/previews/markdownLinks';

/** Anything else may be a web address in disguise. */
const STORED_PICTURE = /^(?:app:|data:image\/|(?:images|audio|attachments)\/)/i;
const LINKED_PICTURE = /\[!\[([^[\]]*)\]\(([^()]*)\)\]/g;

/**
 * A reply as it was shown, with links for web pictures and HTML as text. In a note either would be loaded, with all that
 * a steered model has put into its address.
 */
export function webPicturesToLinks(reply: string): string {
  const note = protectCodeAndMath(reply, (visible) => {
    const linked = visible.replace(LINKED_PICTURE, (_all, label, target) => `[${label || target}]`);
    const links = replaceMarkdownLinks(linked, '![', (label, target) => {
      if (STORED_PICTURE.test(target)) return `![${label}](${target})`;
      const [address = ''] = target.split(/\s/, 1);
      return `[${label || address}](<${address}>)`;
    });
    return links.replace(/<(?=(?:img|image|input)\b)/gi, '&lt;');
  });
  // A picture by reference, or over several lines, is a link as well once its "!" is gone.
  const texts = [note, protectCodeAndMath(note, withoutPictureMarks)];
  // What is code here can be a picture to the editor, which passes over front matter.
  return texts.find((text) => addedWebHosts('', text).length === 0) ?? withoutPictureMarks(note);
}

function withoutPictureMarks(text: string): string {
  return text.replace(/!+(?=\[)/g, '');
}
