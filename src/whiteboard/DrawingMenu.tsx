import type { DrawingComponent } from '../utils/whiteboards/drawingComponent';

/** The component's main menu without its links to the outside. Entries that are switched off leave by themselves. */
export function DrawingMenu({ component: { MainMenu } }: { readonly component: DrawingComponent }) {
  const { SearchMenu, Help, ClearCanvas, ChangeCanvasBackground } = MainMenu.DefaultItems;
  return (
    <MainMenu>
      <SearchMenu />
      <Help />
      <ClearCanvas />
      <ChangeCanvasBackground />
    </MainMenu>
  );
}
