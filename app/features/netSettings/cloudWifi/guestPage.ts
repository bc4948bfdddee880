import { accepted, Unanswered } from '#/core/accepted';
import { surely } from '#/core/surely';
import { I18n } from '#/core/text/I18n';
import { getWirelessPortalInfo, type PortalSettings, setWirelessPortalInfo } from '#/model/settings/portal';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { messageOf } from '#/services/device/DeviceError';

/** Nobody has made a page for its guests. */
const NO_PORTAL = 1005;

export const readGuestPage = async (network: NetworkRecord, wlanId: number): Promise<PortalSettings> => {
  const { success, code, msg, zonePo } = await getWirelessPortalInfo(network, wlanId);
  if (!success && code !== NO_PORTAL) throw new Error(msg);
  return zonePo ?? {};
};

/** Tells the page for guests which Wi-Fi it belongs to. A new one does not inherit that of its place, nor one that comes `from` another. */
export const saveGuestPage = async (
  network: NetworkRecord,
  wlanId: number,
  ssidName: string,
  isNew: boolean,
  from = wlanId,
) => {
  try {
    const { seamless, ...page } = isNew ? {} : await readGuestPage(network, from);
    const settings = { ...page, seamless: seamless || undefined };
    const send = async () => {
      const reply = await accepted(setWirelessPortalInfo(network, wlanId, ssidName, settings));
      if (!reply) throw new Error();
      return true;
    };
    // Sent once more, the same settings do no harm.
    await surely(send, send);
  } catch (error) {
    if (error instanceof Unanswered) throw error;
    throw new Error(I18n.t('WifiSettingIntl.portalNotSaved', { reason: messageOf(error) }).trim());
  }
};
