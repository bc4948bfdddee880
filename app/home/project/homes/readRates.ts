import { bitsOf, type Rate, totalOf } from '#/core/helpers/rates';
import { I18n } from '#/core/text/I18n';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { webcliSendCommand } from '#/services/cloud/commandRelay';
import { withTenant } from '#/services/cloud/tenants';

/** With its blanks: the answer is found by the text. */
const LINE = `dev_sta get -m flow ' {"func":"interface_info"}' `;
const WAIT = 15000;

type Lines = Record<string, Record<keyof Rate, unknown>>;

/** What goes through the home's lines to the Internet now, in bit/s. */
export const readRates = async (home: NetworkRecord, mainSn: string): Promise<Rate> => {
  const echoes = await withTenant(home, () => webcliSendCommand([mainSn], [LINE], WAIT));
  const [echo] = Array.isArray(echoes) ? echoes : [];
  const told = echo?.status === 'FINISH' && echo.cliResponseList?.find(({ command }) => command === LINE)?.rsp;
  if (!told?.data) throw new Error(I18n.t('utils.getFail'));
  return totalOf(Object.values(told.data as Lines).map(({ up, down }) => ({ up: bitsOf(up), down: bitsOf(down) })));
};
