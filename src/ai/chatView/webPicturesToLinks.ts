import { protectCodeAndMath } from '../../markdown/normalise/protectCodeAndMath';
import { replaceMarkdownLinks } from '../../utils/previews/markdownLinks';

/** Anything else may be a web address in disguise. */
const STORED_PICTURE = /^(?:app:|data:image\/|(?:images|audio|attachments)\/)/i;
const LINKED_PICTURE = /\[!\[([^[\]]*)\]\(([^()]*)\)\]/g;
const REFERENCES = /^ {0,3}\[[^\]]+\]:/m;

/**
 * A reply as it was shown, with links for web pictures and HTML as text. In a note either would be loaded, with all that
 * a steered model has put into its address.
 */
export function webPicturesToLinks(reply: string): string {
  return protectCodeAndMath(reply, (visible) => {
    const linked = visible.replace(LINKED_PICTURE, (_all, label, target) => `[${label || target}]`);
    const links = replaceMarkdownLinks(linked, '![', (label, target) => {
      if (STORED_PICTURE.test(target)) return `![${label}](${target})`;
      const [address = ''] = target.split(/\s/, 1);
      return `[${label || address}](<${address}>)`;
    });
    // Without its "!", a picture by reference is a link.
    const text = REFERENCES.test(links) ? links.replace(/!(?=\[[^\]]*\](?!\())/g, '') : links;
    return text.replace(/<(?=(?:img|input)\b)/gi, '&lt;');
  });
}
