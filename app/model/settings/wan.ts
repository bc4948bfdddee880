import { I18n } from '#/core/text/I18n';
import { kestroGetWan, kestroSetWan, type WanWritten } from '#/model/onSite/wan';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { WanSettings } from '#/services/device/wanLan';

const onSiteOnly = (remote: boolean) => {
  if (remote) throw new Error(I18n.t('common.notSupport'));
};

/** Brings the record's `wanInfo` up to date. Works on site only. */
export const getWan = async (network: NetworkRecord, remote = true): Promise<void> => {
  onSiteOnly(remote);
  await kestroGetWan(network, true);
};

/** Works on site only. */
export const setWan = async (network: NetworkRecord, settings: WanSettings, remote = true): Promise<WanWritten> => {
  onSiteOnly(remote);
  return kestroSetWan(network, settings, true);
};
