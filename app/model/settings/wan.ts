import { I18n } from '#/core/text/I18n';
import { kestroSetWan, type WanResult } from '#/model/onSite/wan';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { WanSettings } from '#/services/device/wanLan';

export const onSiteOnly = (remote: boolean) => {
  if (remote) throw new Error(I18n.t('common.notSupport'));
};

/** Works on site only. */
export const setWan = async (network: NetworkRecord, settings: WanSettings, remote = true): Promise<WanResult> => {
  onSiteOnly(remote);
  return kestroSetWan(network, settings, true);
};
