import type { MarkdownIt } from 'markdown-it';

/** What nobody sees: behind such a sign, `bank.com` could go on to be a site of `evil.com`. */
const UNSEEN = String.raw`[\p{Default_Ignorable_Code_Point}\p{Cf}\u2800]`;
const HAN = String.raw`\p{Script=Han}`;
/** In a hurry one writes those of English among Chinese words, as in `https://a.example/x,密码1234`. */
const SIGN = `[，。、；：！？（）【】〔〕《》〈〉「」『』“”‘’…—～]|[,;!](?=${HAN})`;
/** An address without Chinese so far, up to a letter or digit. The marks of `**https://a.example**` may follow. */
const PLAIN_START = String.raw`(?:https?:\/\/|ftp:\/\/|www\.|@|[a-z\d]\.[a-z]{2,}\/)[!-~]*[a-z\d]\**`;
/** "报.pdf" behind `/2024年` */
const NAME_GOES_ON = String.raw`[${HAN}\w-]*(?:\/|\.[a-z\d]{2,4}(?![\w.]))`;
const NEXT_START = String.raw`https?:\/\/|ftp:\/\/|www\.|[\w.+-]+@[a-z\d]`;

/**
 * What parts an address from the words around it in Chinese, which sets no blanks there: its signs, and a word right behind
 * or before the address, as in `见https://a.example/x这里`. `https://a.example/wiki/中文` is one address.
 */
export const ADDRESS_EDGE = [
  UNSEEN,
  SIGN,
  // The letter is looked for first, or each place of a long text would be read back from.
  `${HAN}(?<=${PLAIN_START}${HAN})(?!${NAME_GOES_ON})`,
  `${HAN}(?=${NEXT_START})`,
].join('|');

const SIGNS = new RegExp(`${UNSEEN}|${SIGN}`, 'u');
const HIDDEN = new RegExp(UNSEEN, 'gu');
const HIDDEN_AROUND = new RegExp(String.raw`^(?:\s|${UNSEEN})+|(?<!\s|${UNSEEN})(?:\s|${UNSEEN})+$`, 'gu');
const DISGUISED_SITE = new RegExp(String.raw`^(?:[a-z]+:)?\/*[^/?#]*${UNSEEN}`, 'iu');
/** With the blanks no address has the rest of a long text read. */
const END = new RegExp(`\\s|${ADDRESS_EDGE}`, 'iu');
const EDGES = new RegExp(ADDRESS_EDGE, 'giu');
/** As in `见example.com`. Within an address such a word belongs to it. */
const BEFORE_DOMAIN = new RegExp(String.raw`${HAN}(?=(?:[a-z\d-]+\.)+[a-z]{2})(?<=(?:^|\s)[^\s/@.]*)`, 'giu');

/** Whether a text without blanks can't be one address all the same. */
export function hasAddressEnd(text: string): boolean {
  return SIGNS.test(text);
}

/** Programs copy addresses with such signs around them. */
export function trimUnseen(text: string): string {
  return text.replace(HIDDEN_AROUND, '');
}

/** Whether an address leads to another site than the one that it shows. */
export function isDisguised(address: string): boolean {
  return DISGUISED_SITE.test(address);
}

/**
 * What people in China name without "http", beside the oldest domains and those of two letters, which the finder knows. Of
 * the other thousand, many are words of code or files: `event.target`, `Main.java`. Before one in Chinese stands a sentence
 * more often than a site, as in `选A.中国`.
 */
const NEWER_DOMAINS =
  'app|art|blog|cloud|club|dev|fun|icu|ink|life|ltd|online|site|tech|top|vip|wang|website|wiki|xin|xyz';
/** Domains that are endings of files as well. Those that no site has, as ".json", are unknown to the finder anyway. */
const FILE_ENDING = 'ai|as|cc|do|gd|md|mk|ml|mm|nc|pl|pm|ps|pt|py|rs|sh|so|sv|tf';
const FILE_NAME = new RegExp(String.raw`^[^/?#:]*\.(?:${FILE_ENDING})(?![^/?#:])`, 'i');

/**
 * What counts as an address in a text, wherever one is typed, pasted or shown. The parser's own finder ends it at a blank
 * alone, takes "README.md" and a comment's "//item.name" for one, and knows "www." only before the oldest domains.
 */
export function findAddressesInChinese({ linkify }: MarkdownIt): void {
  linkify.tlds(NEWER_DOMAINS.split('|'), true);
  linkify.add('www.', {
    // Within an address it begins no other, or each would have the rest of a long one read.
    validate: (text, at) => !/[.:/@_-]/.test(text.charAt(at - 5)) && linkify.testSchemaAt(text, '//', at),
    normalize: (match) => {
      match.url = `http://${match.url}`;
    },
  });
  const test = linkify.test.bind(linkify);
  const match = linkify.match.bind(linkify);
  const matchAtStart = linkify.matchAtStart.bind(linkify);
  linkify.test = (text) => test(withBlanks(text));
  linkify.match = (text) => match(withBlanks(text))?.filter(isMeantAsAddress) ?? null;
  linkify.matchAtStart = (text) => matchAtStart(text.split(END, 1)[0] ?? '');
}

/** For links that are followed at a click: one that calls itself by an address shows all of it in one piece. */
export function showWholeAddresses({ core }: MarkdownIt): void {
  core.ruler.push('whole_addresses', ({ tokens }) => {
    for (const { children } of tokens) {
      let isInLink = false;
      for (const token of children ?? []) {
        if (token.type.startsWith('link_')) isInLink = token.type === 'link_open';
        const shown = isInLink ? token.content.replace(HIDDEN, '') : '';
        if (shown.includes('.') && !/\s/.test(shown)) token.content = shown;
      }
    }
  });
}

function isMeantAsAddress({ schema, raw }: { schema: string; raw: string }): boolean {
  return schema === '' ? !FILE_NAME.test(raw) : schema !== '//';
}

/** Blanks of the same length keep the positions of the matches true. */
function withBlanks(text: string): string {
  const blank = ({ length }: string) => ' '.repeat(length);
  return text.replace(EDGES, blank).replace(BEFORE_DOMAIN, blank);
}
