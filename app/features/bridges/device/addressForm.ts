import { addressFault } from '#/components/form/AddressFields';
import { changedIn } from '#/core/helpers/changedIn';
import { getGateway, isValidIpAddress } from '#/core/helpers/ipv4';
import { I18n } from '#/core/text/I18n';
import {
  type BridgeAddress,
  type BridgeNetwork,
  nbGetNetworkConfig,
  nbSetNetworkConfig,
} from '#/services/device/bridges/bridgeDocuments';
import type { useBridge } from '../access/useBridge';
import { writeOverLink } from './writeOverLink';

type BridgeRunner = ReturnType<typeof useBridge>;

export type AddressForm = {
  ipType: 'static' | 'dynamic';
  ip: string;
  mask: string;
  gateway: string;
  /** Addresses, separated by blanks. */
  dns: string;
};

const formOf = ({ wan }: BridgeNetwork): AddressForm => {
  const { proto, ipaddr = '', netmask = '', gateway = '', dns = '' } = wan?.[0] ?? {};
  return { ipType: proto === 'dhcp' ? 'dynamic' : 'static', ip: ipaddr, mask: netmask, gateway, dns };
};

const addressOf = ({ ipType, ip, mask, gateway, dns }: AddressForm): BridgeAddress =>
  ipType === 'dynamic'
    ? { proto: 'dhcp' }
    : {
        proto: 'static',
        static_ip: ip,
        static_mask: mask,
        static_gateway: gateway,
        ...(dns && ({ dns } satisfies Partial<BridgeAddress>)),
      };

/** Returns the network's first host, or an empty text if the address or the mask is invalid. */
export const getNetworkGateway = getGateway;

type Field = 'ip' | 'mask' | 'gateway' | 'dns';

const requiredFields = [
  ['ip', 'netBridgeMng.pleaseFillIp'],
  ['mask', 'netBridgeMng.fillSubnetMask'],
  ['gateway', 'netBridgeMng.fillGateway'],
] as const;

const errorTexts: Record<string, string> = {
  'ip invalid': 'netBridgeMng.ipIllegal',
  'mask invalid': 'netBridgeMng.subnetMaskNotValid',
  'gateway invalid': 'netBridgeMng.defaultGatewayNotValid',
  'ip reserved': 'createNet.ipAddrBrocastError',
  'gateway reserved': 'createNet.gatewayBrocastError',
  'gateway apart': 'netBridgeMng.addressGatewayBeTheSameNetwork',
};

/** Returns the first wrong field with the key of its error text, or undefined. */
export const formFault = (form: AddressForm): { field: Field; text: string } | undefined => {
  const { ipType, ip, mask, gateway, dns } = form;
  if (ipType === 'dynamic') return undefined;
  const [emptyField, errorText] = requiredFields.find(([field]) => !form[field]) ?? [];
  if (emptyField) return { field: emptyField, text: errorText };
  // In a closed camera network, a bridge may be its own gateway.
  const { name, fault } = addressFault({ ip, mask, gateway }, ['same']) ?? {};
  if (name) return { field: name, text: errorTexts[`${name} ${fault}`] ?? 'netBridgeMng.ipIllegal' };
  const isWrong = !!dns && !dns.split(' ').every((address) => isValidIpAddress(address));
  return isWrong ? { field: 'dns', text: 'netBridgeMng.dnsAddressIllegal' } : undefined;
};

/** Returns the form with the gateway that fits its address, unless the user has chosen another one. */
export const withGateway = (form: AddressForm, before: AddressForm): AddressForm => {
  const isFree = !form.gateway || form.gateway === getNetworkGateway(before.ip, before.mask);
  const gateway = getNetworkGateway(form.ip, form.mask);
  return isFree && gateway ? { ...form, gateway } : form;
};

export const isSameAddress = (form: AddressForm, otherForm: AddressForm) =>
  JSON.stringify(addressOf(form)) === JSON.stringify(addressOf(otherForm));

/** Returns the changes. With a new type, returns the whole form: the bridge may have leased another address by now. */
export const changedAddress = (form: AddressForm, before: AddressForm): Partial<AddressForm> =>
  form.ipType === before.ipType ? changedIn(form, before) : form;

export const readAddress = async (runAtBridge: BridgeRunner, sn: string): Promise<AddressForm> =>
  formOf(await runAtBridge((weburl, sid) => nbGetNetworkConfig(weburl, sid, true, sn)));

/** Writes the changes over the current settings. Throws if they don't fit together. */
export const saveAddress = async (
  runAtBridge: BridgeRunner,
  sn: string,
  changes: Partial<AddressForm>,
): Promise<void> => {
  const newForm = { ...(await readAddress(runAtBridge, sn)), ...changes };
  const fault = formFault(newForm);
  if (fault) throw new Error(I18n.t(fault.text));
  await writeOverLink(
    () => runAtBridge((weburl, sid) => nbSetNetworkConfig(weburl, sid, addressOf(newForm), true, sn)),
    async () => isSameAddress(await readAddress(runAtBridge, sn), newForm),
  );
};
