import { type Address, addressFault } from '#/components/form/AddressFields';
import { ensureSuccess, Unanswered } from '#/core/changes/ensureSuccess';
import { I18n } from '#/core/text/I18n';
import { writeOverLink } from '#/features/bridges';
import { nbGetHostname, nbSetHostname } from '#/services/device/bridges/bridgeCare';
import {
  type BridgeRadio,
  nbGetNetworkConfig,
  nbGetRadioConfig,
  nbSetNetworkConfig,
  nbSetRadioConfig,
} from '#/services/device/bridges/bridgeDocuments';
import { nbKestroLogin } from '#/services/device/bridges/bridgeLogin';
import { nbSetWebPassword } from '#/services/device/bridges/bridgePassword';
import { hasSessionEnded } from '#/services/device/DeviceError';
import { readCurrentSsid } from '#/services/device/phoneWifi';

// Settings of one older bridge. If a write gets no answer, reads whether it was carried out.

const writeOnSameWifi = async (write: () => Promise<unknown>, isTaken: () => Promise<boolean>): Promise<void> => {
  const wifi = await readCurrentSsid();
  return writeOverLink(write, async () => {
    // On another Wi-Fi, another bridge answers at the same address.
    if ((await readCurrentSsid()) !== wifi) throw new Unanswered();
    return isTaken();
  });
};

/** For optional values: returns undefined if the bridge answers, but doesn't tell the value. */
export const ifTold = <T>(answer: Promise<T>): Promise<T | undefined> =>
  ensureSuccess(answer).catch((error) => {
    if (error instanceof Unanswered || hasSessionEnded(error)) throw error;
    return undefined;
  });

/** How a bridge gets the address by which it is managed. */
export type BridgeAddress = Required<Omit<Address, 'dns'>> & { ipType: 'static' | 'dynamic'; dns?: string };

export const readAddress = async (weburl: string, sid: string): Promise<BridgeAddress> => {
  const { wan } = await nbGetNetworkConfig(weburl, sid, true);
  const { proto, ipaddr = '', netmask = '', gateway = '', dns } = wan?.[0] ?? {};
  return { ipType: proto === 'dhcp' ? 'dynamic' : 'static', ip: ipaddr, mask: netmask, gateway, dns };
};

export const isSameAddress = (address: BridgeAddress, otherAddress: BridgeAddress): boolean =>
  address.ipType === otherAddress.ipType &&
  (address.ipType === 'dynamic' ||
    (['ip', 'mask', 'gateway'] as const).every((field) => address[field] === otherAddress[field]));

/** In a closed camera network, a bridge may be its own gateway. */
export const allowedInAddress = ['same'] as const;

export const isGoodAddress = ({ ipType, ip, mask, gateway }: BridgeAddress): boolean =>
  ipType === 'dynamic' || !addressFault({ ip, mask, gateway }, allowedInAddress);

export const writeAddress = (weburl: string, sid: string, address: BridgeAddress): Promise<void> => {
  const { ipType, ip: static_ip, mask: static_mask, gateway: static_gateway, dns } = address;
  const request =
    ipType === 'dynamic' ? { proto: 'dhcp' } : { proto: 'static', static_ip, static_mask, static_gateway, dns };
  return writeOnSameWifi(
    () => nbSetNetworkConfig(weburl, sid, request, true),
    async () => isSameAddress(await readAddress(weburl, sid), address),
  );
};

/** Returns the address as a bridge's record holds it. */
export const recordedAddress = ({ ipType, ip }: BridgeAddress): string =>
  ipType === 'dynamic' ? I18n.t('netBridgeMng.dyIP') : ip;

/** The radio of the link. */
export const readRadio = async (weburl: string, sid: string): Promise<BridgeRadio> => {
  const [radio] = (await nbGetRadioConfig(weburl, sid, true)).radioList ?? [];
  if (!radio) throw new Error(I18n.t('netBridgeMng.channelGetFail'));
  return radio;
};

const AUTO = 'auto';
const channels: Record<string, string[]> = {
  '2.4G': [AUTO, ...Array.from({ length: 13 }, (_, index) => `${index + 1}`)],
  '5G': [AUTO, '36', '40', '44', '48', '52', '56', '60', '64', '149', '153', '157', '161', '165'],
};
export const channelsOf = ({ type }: Pick<BridgeRadio, 'type'>): string[] => channels[type] ?? [];

export const channelName = (channel: string): string => (channel === AUTO ? I18n.t('netInfo.auto') : channel);

export const writeChannel = (weburl: string, sid: string, channel: string): Promise<void> =>
  writeOnSameWifi(
    () => nbSetRadioConfig(weburl, sid, { channel }, true),
    async () => `${(await readRadio(weburl, sid)).channel}` === channel,
  );

export const writeName = (weburl: string, sid: string, name: string): Promise<void> =>
  writeOnSameWifi(
    () => nbSetHostname(weburl, sid, { name }),
    async () => (await nbGetHostname(weburl, sid)) === name,
  );

/** Returns what is wrong with a new password, or an empty text. */
export const checkNewPassword = (password: string): string =>
  /^[\da-z]{6,}$/i.test(password) ? '' : I18n.t('netBridgeMng.pwdFormatError');

/** It may end the sessions that were opened with the old one. */
export const writePassword = (weburl: string, sid: string, newPassword: string): Promise<void> =>
  writeOnSameWifi(
    () => nbSetWebPassword(weburl, sid, true, { newPassword }),
    async () => !!(await nbKestroLogin(weburl, '', newPassword, 3, { stop: false })),
  );
