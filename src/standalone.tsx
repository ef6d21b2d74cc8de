import { createRoot } from 'react-dom/client';
import { StandaloneApp } from './standalone/StandaloneApp';

const root = document.getElementById('root');
if (root) createRoot(root).render(<StandaloneApp />);
