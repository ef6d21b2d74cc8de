/*
 * The dynamic import lets the seasonal layer load apart from its importer.
 */
import { lazily } from '../../utils/lazily';

export const LazyChristmasSnow = lazily(() => import('./ChristmasSnow'), 'ChristmasSnow');
