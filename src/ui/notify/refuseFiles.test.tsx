import { fireEvent, screen } from '@testing-library/react';
import { expect, it } from 'vitest';
import { renderInPage } from '../../theme/renderInPage';
import { subscribeNotify } from './notify';
import { refuseFiles } from './refuseFiles';

it('says where files can go that nobody takes, whether pasted or dropped', () => {
  const notices: string[] = [];
  subscribeNotify(({ message }) => notices.push(message));
  // As the first script of every page does.
  window.addEventListener('drop', (event) => event.preventDefault());
  refuseFiles();
  renderInPage(
    <>
      <input aria-label="plain" />
      <input aria-label="taking" onPaste={(event) => event.preventDefault()} />
    </>,
  );
  const clipboard = (text: string) => ({
    clipboardData: { files: [new File([], '截图.png')], getData: () => text },
  });
  fireEvent.paste(screen.getByLabelText('taking'), clipboard(''));
  fireEvent.paste(screen.getByLabelText('plain'), clipboard('words that came with a picture of them'));
  expect(notices).toEqual([]);

  fireEvent.paste(screen.getByLabelText('plain'), clipboard(''));
  fireEvent.drop(document.body, { dataTransfer: { files: [new File([], '照片.jpg')] } });
  expect(notices).toEqual([
    expect.stringMatching(/^这里放不了文件：截图\.png。可以放进/),
    expect.stringMatching(/^这里放不了文件：照片\.jpg。可以放进/),
  ]);
});
