import { maySave } from '#/components/media/downloadImgCommon';
import { saveToAlbum } from '#/platform/album';
import { files } from '#/platform/files';

/** Saves a picture of a part of the screen to the phone's album. Returns false if the user doesn't allow it. */
export const saveDrawn = async (name: string, capture: () => Promise<string>): Promise<boolean> => {
  if (!(await maySave())) return false;
  const path = `${files.documentFolder}${name}`;
  await files.writeBase64(path, await files.readBase64(await capture()));
  await saveToAlbum(path);
  return true;
};
