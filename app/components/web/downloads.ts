import { files } from '#/platform/files';
import { platformName } from '#/platform/phone';

/** Phones count bytes, and a Chinese sign has three. */
const LONGEST = 80;

/** The last part of a path as a name that means nothing but itself, on every phone and in every address. */
const cleanFileName = (path: unknown): string => {
  const name = `${path ?? ''}`
    .split(/[\\/]/)
    .at(-1)
    // With the signs that turn the direction of writing an ending can be made to look like another.
    // biome-ignore lint/suspicious/noControlCharactersInRegex: these are what must not stay
    ?.replace(/[\u0000-\u001f\u007f\u200e\u200f\u202a-\u202e\u2066-\u2069<>:"|?*%#]/g, '_')
    .replace(/^[.\s]+|[.\s]+$/g, '');
  if (!name) return 'file';
  if (name.length <= LONGEST) return name;
  const ending = /\.\w{1,8}$/.exec(name)?.[0] ?? '';
  return name.slice(0, LONGEST - ending.length).replace(/[\ud800-\udbff]$/, '') + ending;
};

/** Where a file of this name lies that a page had downloaded. Whatever folder the name speaks of is left out. */
export const downloadPath = (name: unknown) => `${files.documentFolder}downloads/${cleanFileName(name)}`;

/** Fetches a file; it succeeds exactly when the server says so, and nothing stays behind otherwise. */
export const downloadFile = async (
  url: string,
  path: string,
  onProgress?: (percent: number) => void,
): Promise<{ success: boolean; msg: string }> => {
  let msg: string;
  try {
    const { statusCode } = await files.download({
      url,
      path,
      readTimeout: platformName === 'ios' ? 20000 : undefined,
      progressStep: 10,
      onProgress: (received, total) => total && onProgress?.(Math.round((100 * received) / total)),
    }).done;
    msg = `code: ${statusCode}`;
    if (statusCode === 200) return { success: true, msg };
  } catch (error) {
    msg = (error as Error).message;
  }
  await files.remove(path).catch((error) => console.warn('a part of a file stayed behind', error));
  return { success: false, msg };
};
