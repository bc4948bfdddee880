import { maySave } from '#/components/media/downloadImgCommon';
import { saveToAlbum } from '#/platform/album';
import { files } from '#/platform/files';

/** Puts a picture of what is drawn on the screen into the phone's album. False: the user doesn't allow it, and knows. */
export const saveDrawn = async (name: string, capture: () => Promise<string>): Promise<boolean> => {
  if (!(await maySave())) return false;
  const path = `${files.documentFolder}${name}`;
  await files.writeBase64(path, await files.readBase64(await capture()));
  await saveToAlbum(path);
  return true;
};
