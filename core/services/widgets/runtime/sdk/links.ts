/** The page refuses a frame every other address, and the browser's notice would then stand in the widget's place. */
export function stayOnLinks(): void {
  addEventListener('click', (event) => {
    const link = event.composedPath().find((target) => target instanceof HTMLAnchorElement);
    const address = link?.getAttribute('href') ?? '#';
    if (!/^(#|javascript:)/i.test(address.trim())) event.preventDefault();
  });
}
