import { fromBase64, textToBase64 } from '#/core/base64';
import { kvStorage } from '#/core/storage/kvStorage';
import type { NetworkRecord } from '#/model/store/NetworkRecord';

const KEY = 'historyNetCheck';

/** Drops the network's report of the walking check, kept with the others as one encoded text. */
export const deleteNetCheckReport = async ({ lnid }: NetworkRecord): Promise<void> => {
  try {
    await kvStorage.update<string>(KEY, (text) => {
      if (!text) return text;
      const reports = JSON.parse(new TextDecoder().decode(fromBase64(text)));
      if (!Object.hasOwn(reports, lnid)) return text;
      delete reports[lnid];
      return textToBase64(JSON.stringify(reports));
    });
  } catch (error) {
    console.log('check report not dropped', error);
  }
};
