import { Constant } from '#/core/constants/Constant';
import { Urls } from '#/core/constants/Urls';
import { appUtil } from '#/core/helpers/appUtil';
import { navigate } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { type Counter, counterPage } from '#/features/company';
import { getNimbo4Url } from '#/services/cloud/hosts';
import { getSession, withFields } from '#/services/cloud/pageSession';
import { repairPage } from '#/services/cloud/supportPages';

export const openProvideItem = (counter: Counter): void => {
  const { title, role } = counter;
  const url = counterPage(Constant.isIntlVersion() ? getNimbo4Url() : Urls.s2b2c, counter);
  if (url) navigate('OvraViewCommon', { title, url, key: role });
};

export const openPointsHelp = (): void => {
  const { account, userFlag } = getSession();
  const base = `${Constant.isIntlVersion() ? getNimbo4Url() : Urls.nimbo4}/admin/config/dorbiHelp`;
  const title = I18n.t('account.dorbiNote');
  const url = `${withFields(base, { staId: appUtil._getStaIdAndNimboAuth().staId, account, userFlag })}#`;
  navigate('OvraViewCommon', { title, key: title, url });
};

export const openRepairPage = (title: string): void =>
  navigate('OvraViewCommon', { title, key: 'repairDevice', url: repairPage() });
