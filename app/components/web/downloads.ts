import { files } from '#/platform/files';
import { platformName } from '#/platform/phone';

/** Phones limit the bytes of a file name, and a Chinese character has three. */
const MAX_NAME_LENGTH = 80;

/** Returns the last part of a path, without characters that have a meaning in paths or web addresses. */
const cleanFileName = (path: unknown): string => {
  const name = `${path ?? ''}`
    .split(/[\\/]/)
    .at(-1)
    // Characters that turn the writing direction can make a file's ending look like another.
    // biome-ignore lint/suspicious/noControlCharactersInRegex: these are what must not stay
    ?.replace(/[\u0000-\u001f\u007f\u200e\u200f\u202a-\u202e\u2066-\u2069<>:"|?*%#]/g, '_')
    .replace(/^[.\s]+|[.\s]+$/g, '');
  if (!name) return 'file';
  if (name.length <= MAX_NAME_LENGTH) return name;
  const ending = /\.\w{1,8}$/.exec(name)?.[0] ?? '';
  return name.slice(0, MAX_NAME_LENGTH - ending.length).replace(/[\ud800-\udbff]$/, '') + ending;
};

/** Returns the path for a downloaded file, by default one of a web page. Folders in its name are ignored. */
export const downloadPath = (name: unknown, folder = 'downloads') =>
  `${files.documentFolder}${folder}/${cleanFileName(name)}`;

/** The folder of the reports for customers, which contain the passwords of devices. */
export const REPORTS_FOLDER = 'reports';

export const deleteReports = (): Promise<void> =>
  files
    .remove(`${files.documentFolder}${REPORTS_FOLDER}`)
    .catch((error) => console.warn('the reports stayed behind', error));

/**
 * Downloads a file to `path`. Returns whether that worked, and a message. If the server's status isn't 200, it has
 * failed, and leaves no file behind.
 */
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
