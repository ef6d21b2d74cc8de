/*
 * Starts the showcase page, calling for the fonts before the first render.
 */
import { createRoot } from 'react-dom/client';
import { installFonts } from '../theme/fonts';
import { Showcase } from './Showcase';

installFonts();

const root = document.getElementById('root');
if (root) createRoot(root).render(<Showcase />);
