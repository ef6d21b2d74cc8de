// The browser runs these functions in the clipped page, each by its own text: they can use nothing around them.

/**
 * The page as the user sees it, behind a login too.
 *
 * @param {ClipKind} kind
 */
export async function readPage(kind) {
  /** @param {string} name */
  const meta = (name) =>
    document.querySelector(`meta[property="${name}"], meta[name="${name}"]`)?.getAttribute('content')?.trim();

  const LOOKS = 'data-zezar-looks';
  /** @type {Map<Element, string>} */
  const arranged = new Map();
  /** @type {(part: Element, looks: string) => void} */
  const note = (part, looks) => arranged.set(part, `${arranged.get(part) ?? ''}${looks};`);
  /** How the text is set where each end of a line in it shows as one. @type {Map<Element | null, string>} */
  const lined = new Map();
  /**
   * Many pages hold a part twice, for narrow windows and for wide ones, and hide one. Two tabs can say the same, and two slides have
   * the same words below other pictures.
   *
   * @param {Element} part
   */
  const isShownBeside = (part) => {
    /** @param {Element | null} one */
    const read = (one) => one?.textContent?.replace(/\s+/g, '');
    const words = read(part);
    if (!words || part.matches('li, tr, td, th, pre, [role="tabpanel"], :has(pre, img)')) return false;
    const neighbours = [part.previousElementSibling, part.nextElementSibling];
    return neighbours.some((other) => read(other) === words && other?.checkVisibility());
  };
  /** A copy knows nothing of the style sheets, which tell where a line ends and how large a picture is. */
  const noteLooks = () => {
    const { fontFamily: usual } = getComputedStyle(document.body);
    for (const part of document.querySelectorAll('body *')) {
      const { display, flexDirection, float, fontFamily, position, whiteSpace } = getComputedStyle(part);
      // Code has a font of its own. Where the whole page is set in it, it says nothing.
      const font = fontFamily === usual ? 'inherit' : fontFamily;
      if (/^(?:pre|break-spaces)/.test(whiteSpace))
        lined.set(part, `white-space:${whiteSpace};font-family:${font}`);
      if (lined.get(part) !== lined.get(part.parentElement))
        note(part, lined.get(part) ?? 'white-space:normal');
      // One as flat as a line only indents what stands beside it.
      if (part instanceof HTMLImageElement && part.width > 1 && part.height !== 1)
        note(part, `width:${part.width}px`);
      // Words that are only read out. A box to tick can be as small, behind a drawing of it.
      if (position === 'absolute' && part.clientWidth === 1 && part.clientHeight === 1 && part.textContent)
        note(part, 'display:none');
      if (display === 'none' && isShownBeside(part)) note(part, 'mso-hide:all');
      if (/^(?:inline|none)$/.test(display) || (display === 'block' && articles.isBlock(part))) continue;
      // These are called blocks, too, such as the number beside a line of code.
      const isBeside =
        float !== 'none' ||
        /absolute|fixed/.test(position) ||
        (part.parentElement && /flex|grid/.test(getComputedStyle(part.parentElement).display));
      if (display === 'block' && isBeside) continue;
      note(part, `display:${display};flex-direction:${flexDirection}`);
    }
    // Between two questions, each change would have the browser look at all styles again.
    for (const [part, looks] of arranged) part.setAttribute(LOOKS, looks);
  };
  /** @param {ParentNode} copy */
  const takeLooks = (copy) => {
    for (const part of copy.querySelectorAll(`[${LOOKS}]`)) {
      part.setAttribute('style', `${part.getAttribute('style') ?? ''};${part.getAttribute(LOOKS)}`);
      part.removeAttribute(LOOKS);
    }
  };

  const readSelection = () => {
    const selection = getSelection();
    if (!selection || selection.isCollapsed) return '';
    const range = selection.getRangeAt(0);
    const common = range.commonAncestorContainer;
    /** @type {Node} */
    let part = range.cloneContents();
    // Rows, items and lines of code mean something only inside their table, list or block.
    let around = common instanceof Element ? common : common.parentElement;
    while (around && (around.closest('pre') || around.matches('ul, ol, table, thead, tbody, tr'))) {
      const wrapper = around.cloneNode();
      wrapper.appendChild(part);
      part = wrapper;
      if (around.matches('pre, ul, ol, table')) break;
      around = around.parentElement;
    }
    const [holder, words] = [document.createElement('div'), document.createElement('div')];
    const looks = lined.get(common instanceof Element ? common : common.parentElement);
    if (looks) words.setAttribute(LOOKS, looks);
    words.append(part);
    holder.append(words);
    takeLooks(holder);
    articles.settleHtml(holder, { document, base: document.baseURI, draw: pictures.draw });
    // Such as the keys by which the page knows its user: nobody has selected them.
    for (const field of holder.querySelectorAll('input:is([type="hidden" i], [type="password" i])'))
      field.remove();
    return holder.innerHTML;
  };

  const readArticle = () => {
    // In XHTML the elements would have lower-case names, which the extractor doesn't know.
    const copy = document.implementation.createHTMLDocument();
    copy.documentElement.replaceWith(copy.importNode(document.documentElement, true));
    takeLooks(copy);
    articles.settleHtml(copy, { document: copy, base: document.baseURI, draw: pictures.draw });
    return articles.extractArticle(copy, Readability, location.href);
  };

  const forgetDrawings = pictures.numberDrawings();
  noteLooks();
  const article = kind === 'article' ? readArticle() : null;
  const html = kind === 'selection' ? readSelection() : article?.content;
  forgetDrawings();
  for (const part of arranged.keys()) part.removeAttribute(LOOKS);
  return {
    kind,
    url: location.href,
    title: article?.title || meta('og:title') || document.title,
    siteName: meta('og:site_name') || location.hostname,
    byline: article?.byline || meta('author'),
    excerpt: meta('og:description') || meta('description'),
    cover: articles.toAbsolute(meta('og:image') ?? '', document.baseURI),
    html: html && (await pictures.take(html)),
  };
}

export function hasSelection() {
  return getSelection()?.isCollapsed === false;
}

/** @param {Outcome} outcome */
export function showNotice({ tone, text }) {
  const id = 'zezar-clipper-notice';
  document.getElementById(id)?.remove();
  const notice = Object.assign(document.createElement('div'), { id, role: 'status', textContent: text });
  notice.style.cssText = `all: initial; position: fixed; z-index: 2147483647; top: 16px; right: 16px; max-width: 320px;
    padding: 10px 16px; border-radius: 10px; box-shadow: 0 4px 16px #0004; font: 14px/1.5 system-ui, sans-serif;
    overflow-wrap: anywhere; color: #fff; background: ${{ success: '#2f6a62', notice: '#37413f', error: '#b3372f' }[tone]}`;
  // Outside the body, or the next clip would take it for text.
  document.documentElement.append(notice);
  setTimeout(() => notice.remove(), 6000);
}
