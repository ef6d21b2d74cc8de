import { attr, descendants, elementChildren, localName, type XmlElement } from '../../../../utils/xml';
import type { ImageBudget } from '../../textUtils';

/**
 * A frame may hold one picture in several forms. Leaves the first that can be shown, or what stands in the place of
 * them all.
 */
export function choosePictures(
  body: XmlElement,
  canShow: (address: string) => boolean,
  budget: ImageBudget,
): void {
  for (const frame of descendants(body, 'frame')) {
    // An object is a formula or a chart, of which the images are pictures.
    const forms = elementChildren(frame).filter((child) =>
      /^(?:image|object|object-ole)$/.test(localName(child)),
    );
    // Beside a table it is a picture of that.
    const isRead = elementChildren(frame).some((child) => /^(?:table|text-box)$/.test(localName(child)));
    const shown = isRead
      ? undefined
      : forms.find((form) => localName(form) === 'image' && canShow(attr(form, 'href') ?? ''));
    for (const form of forms) if (form !== shown) frame.removeChild(form);
    if (forms.length > 0 && !shown && !isRead) frame.textContent = budget.leaveOut();
  }
}
