import { I18n } from '#/core/text/I18n';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { kestroGetWan, kestroSetWan, type WanSettings, type WanWritten } from '#/services/device/wanLan';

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
