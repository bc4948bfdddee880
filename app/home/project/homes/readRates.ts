import { bitsOf, type Rate, totalOf } from '#/core/helpers/rates';
import { I18n } from '#/core/text/I18n';
import { askByRelay } from '#/model/cloud/relay';
import type { NetworkRecord } from '#/model/store/NetworkRecord';

const COMMAND = `dev_sta get -m flow ' {"func":"interface_info"}' `;
const TIMEOUT_MS = 15000;

type Lines = Record<string, Record<keyof Rate, unknown>>;

/** Returns the traffic of the home's Internet lines now, in bit/s. */
export const readRates = async (home: NetworkRecord, mainSn: string): Promise<Rate> => {
  const [answer] = await askByRelay(home, mainSn, [COMMAND], TIMEOUT_MS);
  if (!answer?.rsp?.data) throw new Error(I18n.t('utils.getFail'));
  return totalOf(
    Object.values(answer.rsp.data as Lines).map(({ up, down }) => ({ up: bitsOf(up), down: bitsOf(down) })),
  );
};
