/** What a printed document lacks. Nothing when it is whole. */
export const tellOfPictures = (missing: number) => missing > 0 && `${missing} 张图片无法载入，没有包含在内`;
