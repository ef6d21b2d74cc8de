import { removeBeginnings, showAnswers } from './answers';
import { dissolveDrawnCode, settleCode } from './code';
import { filterAll, findAll, type HtmlElement, type Maker, type Page, unwrap } from './dom';
import { writeFaces } from './faces';
import { settleFormulas } from './formulas';
import { removeHidden, showPlainPage } from './hidden';
import { joinHeadings, partLines, takeOutBreaks } from './lines';
import { settleLists } from './lists';
import { markLooks } from './marks';
import { type Draw, showMedia } from './media';
import { removeHeadingTools, unlinkPlaces } from './pageLinks';
import {
  fillBoxes,
  keepPhotos,
  loadPictures,
  removeSpacers,
  settleAddresses,
  type Whereabouts,
} from './pictures';
import { writeRaised } from './raised';
import { writeReadings } from './readings';
import { frameRemarks } from './remarks';
import { settleStyledLines } from './styledLines';
import { settleChoices } from './switches';
import { settleTables } from './tables';
import { showTabs } from './tabs';
import { drawsFormulas, readTypedFormulas } from './typedFormulas';
import { showWingdings } from './wingdings';

/** Without an address it is no more than a box around its content. */
const BOXES = 'object:not([data], [classid], [type])';
/** What is left then shows nothing, or can only be used where it stands. */
const REST = /^(?:SCRIPT|STYLE|NOSCRIPT|NOFRAMES|TEMPLATE|I?FRAME|OBJECT|EMBED|SVG|CANVAS|BUTTON)$/i;

export interface SettleOptions extends Whereabouts {
  /** Makes new elements. For HTML that may load nothing, it is a document that loads nothing. */
  readonly document: Maker;
  /** Makes a picture of a drawing: `drawAlone`, or for a page that is shown what it looks like there. */
  readonly draw: Draw;
  /** What a table with others inside can be, apart from the arrangement of the page: a form, as in offices, or one of values. */
  readonly tables?: 'forms' | 'values' | undefined;
  /** Whether a text such as "$x$" means a formula. Elsewhere it does only where a script would draw it. */
  readonly hasTypedFormulas?: boolean;
}

/**
 * Turns HTML from elsewhere into plain HTML that says what a reader sees. Whatever brings a foreign page into a note begins with this,
 * and goes on by rules of its own. Settled once more, it stays as it is.
 *
 * The order matters: code first, since it is long, then what reads the marks that later steps take out.
 */
export function settleHtml(page: Page, options: SettleOptions): void {
  const { document: maker, base, draw, tables } = options;
  showPlainPage(page);
  for (const box of findAll(page, BOXES)) unwrap(box);
  fillBoxes(page, maker);
  loadPictures(page, options);
  if (base) settleAddresses(page, base);
  writeFaces(page);
  settleStyledLines(page, maker);
  settleCode(page, maker);
  const areDrawn = drawsFormulas(page);
  if (options.hasTypedFormulas || areDrawn) readTypedFormulas(page, maker, areDrawn);
  settleFormulas(page, maker);
  showMedia(page, maker, draw);
  dissolveDrawnCode(page, maker);

  removeBeginnings(page);
  showAnswers(page);
  showTabs(page, maker);
  removeHidden(page);
  keepPhotos(page);
  for (const part of filterAll(page.querySelector('body') ?? page, isRest)) part.remove();
  settleChoices(page);

  showWingdings(page);
  markLooks(page, maker);
  writeRaised(page, Boolean(base));
  writeReadings(page);
  if (!base) unlinkPlaces(page);
  removeHeadingTools(page);
  partLines(page, maker);
  takeOutBreaks(page);
  joinHeadings(page);
  settleLists(page, maker);
  if (tables !== 'values') settleTables(page, maker, tables === 'forms');
  frameRemarks(page, maker);
  removeSpacers(page);
}

/** Some pages tell in a script what they are about, and the files of a note are buttons. */
function isRest(part: HtmlElement): boolean {
  return REST.test(part.nodeName) && !part.matches('[type="application/ld+json"], [data-stored-file]');
}
