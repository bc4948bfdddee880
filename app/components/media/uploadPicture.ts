import { files } from '#/platform/files';
import type { PickedImage } from '#/platform/imagePicker';
import { fetchJson } from '#/services/exchange';

type Options = {
  timeout?: number;
  /** 0 to 1. */
  onProgress?: (share: number) => void;
  signal?: AbortSignal;
};

/** Posts a picture as the part `file` of a form and returns the JSON reply. */
export const uploadPicture = async <T>(
  url: string,
  { uri, name }: Pick<PickedImage, 'uri' | 'name'>,
  { timeout = 30000, onProgress, signal }: Options = {},
): Promise<T> => {
  const form = new FormData();
  form.append('file', await files.uploadSource(uri, name, 'multipart/form-data'));
  const onUploadProgress = ({ loaded, total }: { loaded: number; total?: number }) =>
    total && onProgress?.(loaded / total);
  return fetchJson<T>(url, form, { method: 'POST', signal, onUploadProgress }, timeout);
};
