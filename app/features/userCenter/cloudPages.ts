import { Constant } from '#/core/constants/Constant';
import { Urls } from '#/core/constants/Urls';
import { appUtil } from '#/core/helpers/appUtil';
import { navigate } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { isCloudAddress } from '#/services/cloud/cloudAddress';
import { getNimbo4Url } from '#/services/cloud/hosts';
import { getSession, withFields, withSession } from '#/services/cloud/pageSession';
import { repairPage } from '#/services/cloud/supportPages';
import { goTo } from './goTo';

/** A counter of the user's company, with the page behind it, as the home content names them. */
export type ProvideItem = { key: string; title: string; unit?: string; url: string; role?: string };

const more: Record<string, Record<string, string>> = {
  managerCustomerCount: { onlyYou: 'True' },
  totalSales: { isSelf: 'true' },
};

/** The page learns who is logged in, so it opens only as long as the cloud's path leads to the cloud itself. */
export const openProvideItem = ({ key, title, url, role }: ProvideItem): void => {
  const address = (Constant.isIntlVersion() ? getNimbo4Url() : Urls.s2b2c) + url;
  if (isCloudAddress(address))
    goTo(title, 'OvraViewCommon', { title, url: withFields(withSession(address), more[key] ?? {}), key: role });
  else console.log('the page of a counter lies outside the cloud', key);
};

export const openPointsHelp = (): void => {
  const { account, userFlag } = getSession();
  const base = `${Constant.isIntlVersion() ? getNimbo4Url() : Urls.nimbo4}/admin/config/dorbiHelp`;
  const title = I18n.t('account.dorbiNote');
  const url = `${withFields(base, { staId: appUtil._getStaIdAndNimboAuth().staId, account, userFlag })}#`;
  navigate('OvraViewCommon', { title, key: title, url });
};

export const openRepairPage = (title: string): void =>
  goTo(title, 'OvraViewCommon', { title, key: 'repairDevice', url: repairPage() });

/** A page among the cloud's web pages, such as "/#/UI". */
export const openWebPage = (title: string, path: string): void =>
  goTo(title, 'OvraViewCommon', { title, url: withSession(Urls.s2b2c + path) });
