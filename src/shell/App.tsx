import { TitleBar } from './TitleBar';
import { Welcome } from './Welcome';
import './App.css';

/** The main window. */
export function App() {
  return (
    <div className="app">
      <TitleBar title="Zezar" />
      <Welcome />
    </div>
  );
}
