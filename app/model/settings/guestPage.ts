import { askTwice, ensureSuccess, Unanswered } from '#/core/changes/ensureSuccess';
import { writeAndVerify } from '#/core/changes/writeAndVerify';
import { Constant } from '#/core/constants/Constant';
import { I18n } from '#/core/text/I18n';
import { isKumaApOnline } from '#/model/catalog/deviceKinds';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { errorMessage } from '#/services/device/DeviceError';
import { getWirelessPortalInfo, type PortalSettings, setWirelessPortalInfo } from './portal';

/** The cloud's code for a Wi-Fi without a page for its guests. */
const NO_PORTAL = 1005;

/** Asks again if the answer lacks the page: it may be incomplete. */
const readPage = async (network: NetworkRecord, wlanId: number) => {
  const reply = await getWirelessPortalInfo(network, wlanId);
  return reply.success && !reply.zonePo ? getWirelessPortalInfo(network, wlanId) : reply;
};

export const readGuestPage = async (network: NetworkRecord, wlanId: number): Promise<PortalSettings> => {
  const { success, code, msg, zonePo } = await readPage(network, wlanId);
  if (!success && code !== NO_PORTAL) throw new Error(msg);
  return zonePo ?? {};
};

/** Throws the reason why the page isn't saved. */
const throwNotSaved = (error: unknown): never => {
  if (error instanceof Unanswered) throw error;
  throw new Error(I18n.t('WifiSettingIntl.portalNotSaved', { reason: errorMessage(error) }).trim());
};

/**
 * Saves the login page for the guests of a Wi-Fi under its present name and number. `oldWlanId`: the number that the
 * Wi-Fi had. `isNew`: a new Wi-Fi gets an empty page, not that of a deleted one with its number.
 */
export const saveGuestPage = async (
  network: NetworkRecord,
  wlanId: number,
  ssidName: string,
  isNew: boolean,
  oldWlanId = wlanId,
) => {
  try {
    const { seamless, ...page } = isNew ? {} : await readGuestPage(network, oldWlanId);
    // The cloud may have 0 for none. The page then gets the usual value.
    const settings: PortalSettings = { ...page, seamless: seamless || undefined };
    const send = async () => {
      const reply = await ensureSuccess(setWirelessPortalInfo(network, wlanId, ssidName, settings));
      // The network's tenant is unknown, so nothing was sent.
      if (!reply) throw new Error();
      return true;
    };
    // Sent once more, the same settings do no harm.
    await writeAndVerify(send, send);
  } catch (error) {
    throwNotSaved(error);
  }
};

/** Whether the Wi-Fis of this network may have a guests' page. Pages are kept by the name of the network's tenant. */
export const hasGuestPages = (network: NetworkRecord): boolean =>
  Constant.isIntlVersion() && isKumaApOnline(network) && !!network.tenantName;

/** Returns whether there is a page under this number. */
const hasGuestPage = async (network: NetworkRecord, wlanId: number): Promise<boolean> => {
  const answer = readPage(network, wlanId);
  if ((await answer).code === NO_PORTAL) return false;
  return !!(await ensureSuccess(answer)).zonePo?.portalId;
};

/**
 * Keeps a guests' page, if there is one, with its Wi-Fi after that was saved with a new name, or a new number
 * (`oldWlanId`: the one that it had). A new Wi-Fi doesn't get the page of a deleted one.
 */
export const followWithPage = async (
  network: NetworkRecord,
  wlanId: number,
  ssidName: string,
  isNew: boolean,
  oldWlanId = wlanId,
) => {
  const numbers = [...new Set([oldWlanId, wlanId])];
  const reads = numbers.map((number) => askTwice(() => hasGuestPage(network, number)));
  const havePages = await Promise.all(reads).catch(throwNotSaved);
  if (havePages.includes(true)) await saveGuestPage(network, wlanId, ssidName, isNew, oldWlanId);
};
