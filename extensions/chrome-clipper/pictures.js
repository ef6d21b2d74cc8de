// Runs in the clipped page: nobody else has what the page has drawn, and its pictures behind a login.
globalThis.pictures = (() => {
  const NUMBER = 'data-zezar-drawing';
  /** Of these the style sheets of the page may tell, which a drawing doesn't take along. */
  const LOOKS =
    `color fill fill-opacity stroke stroke-width stroke-dasharray stroke-opacity opacity display visibility
    font-family font-size font-weight font-style text-anchor dominant-baseline text-align line-height white-space
    background-color`.split(/\s+/);
  /** Zezar takes 20 MB, with all that stands around the text. */
  const MOST_BYTES = 18 * 1024 * 1024;
  /** Some servers call their pictures files, or nothing. Zezar looks what they are. */
  const WORDS = /^text\/|html|json/;
  const LONGEST_WAIT_MS = 30_000;

  /** @type {Element[]} */
  let drawings = [];

  /** By its number, the copy of a drawing leads to the one that is shown. Answers what takes the numbers out again. */
  function numberDrawings() {
    drawings = Array.from(document.querySelectorAll('svg, canvas'));
    for (const [index, drawing] of drawings.entries()) drawing.setAttribute(NUMBER, `${index}`);
    return () => {
      for (const drawing of drawings) drawing.removeAttribute(NUMBER);
    };
  }

  /** @param {Element} copy */
  function draw(copy) {
    const shown = drawings[Number(copy.getAttribute(NUMBER))];
    const { width, height } = shown?.getBoundingClientRect() ?? {};
    if (!shown || !width || !height || Math.min(width, height) < articles.LEAST_WITH_WORDS) return undefined;
    try {
      return shown instanceof HTMLCanvasElement ? copyCanvas(shown) : drawAlone(shown, width, height);
    } catch {
      return articles.MISSING_PICTURE; // such as a chart with a picture of another site
    }
  }

  /**
   * What is drawn may be as light as its page is dark.
   *
   * @param {Element | null} part
   * @returns {string}
   */
  function findGround(part) {
    if (!part) return 'white';
    const colour = getComputedStyle(part).backgroundColor;
    return /^(?:transparent|rgba\(.*, 0\))$/.test(colour) ? findGround(part.parentElement) : colour;
  }

  /** @param {HTMLCanvasElement} shown */
  function copyCanvas(shown) {
    const copy = document.createElement('canvas');
    copy.width = shown.width;
    copy.height = shown.height;
    const context = copy.getContext('2d');
    if (!context) return shown.toDataURL();
    context.fillStyle = findGround(shown);
    context.fillRect(0, 0, copy.width, copy.height);
    context.drawImage(shown, 0, 0);
    return copy.toDataURL();
  }

  /**
   * @param {Element} shown
   * @param {number} width
   * @param {number} height
   */
  function drawAlone(shown, width, height) {
    const drawing = /** @type {Element} */ (shown.cloneNode(true));
    const parts = [drawing, ...drawing.querySelectorAll('*')];
    for (const [index, part] of [shown, ...shown.querySelectorAll('*')].entries()) {
      const style = getComputedStyle(part);
      const looks = LOOKS.map((name) => `${name}:${style.getPropertyValue(name)}`);
      parts[index]?.setAttribute('style', `${part.getAttribute('style') ?? ''};${looks.join(';')}`);
    }
    drawing.setAttribute('width', `${width}`);
    drawing.setAttribute('height', `${height}`);
    articles.standAlone(drawing, findGround(shown));
    return articles.toPicture(new XMLSerializer().serializeToString(drawing));
  }

  /**
   * Puts the page's own pictures into its text, as far as there is room. The others keep their address.
   *
   * @param {string} html
   */
  async function take(html) {
    const { body } = new DOMParser().parseFromString(html, 'text/html');
    const words = new Blob([JSON.stringify(html.replace(/data:image[^"]*/g, ''))]);
    let room = MOST_BYTES - words.size;
    const signal = AbortSignal.timeout(LONGEST_WAIT_MS);
    for (const image of body.querySelectorAll('img[src]')) {
      const address = image.getAttribute('src') ?? '';
      const isInside = address.startsWith('data:');
      const data = isInside ? address : await fetchPicture(address, signal).catch(() => undefined);
      if (data && data.length <= room) {
        room -= data.length;
        image.setAttribute('src', data);
      } else if (isInside) {
        image.setAttribute('src', articles.MISSING_PICTURE);
      }
    }
    return body.innerHTML;
  }

  /**
   * @param {string} address
   * @param {AbortSignal} signal
   */
  async function fetchPicture(address, signal) {
    if (!address.startsWith('blob:') && !address.startsWith(`${location.origin}/`)) return undefined;
    const answer = await fetch(address, { cache: 'force-cache', signal });
    const blob = await answer.blob();
    if (!answer.ok || WORDS.test(blob.type) || blob.size > MOST_BYTES) return undefined;
    const reader = new FileReader();
    reader.readAsDataURL(
      new Blob([blob], { type: blob.type.startsWith('image/') ? blob.type : 'image/png' }),
    );
    await new Promise((done) => reader.addEventListener('loadend', done));
    return String(reader.result);
  }

  return { numberDrawings, draw, take };
})();
