import { useRef, useState } from 'react';
import {
  checkIsBroadcastAddress,
  checkIsNetAddress,
  createDefaultGatewayIp,
  createDefaultMaskIp,
  getGateway,
  isHostAddress,
  isInvalidNetMask,
  isValidIpAddress,
} from '#/core/helpers/ipv4';
import { I18n } from '#/core/text/I18n';
import { platformName } from '#/platform/phone';
import { Field } from '../screen/Field';
import { Input } from '../screen/Input';

/** Without the key `gateway` or `dns` there is no such field. */
export type Address = { ip: string; mask: string; gateway?: string; dns?: string };

type Name = keyof Address;

/**
 * - invalid: not an address or mask;
 * - reserved: the subnet's own or broadcast address, or one that no device can have;
 * - apart: the gateway is in another subnet than the address;
 * - same: the gateway is the address itself.
 */
type Fault = 'invalid' | 'reserved' | 'apart' | 'same';

const names: Name[] = ['ip', 'mask', 'gateway', 'dns'];

const isWrong: Record<Fault, (address: Address, name: Name) => boolean> = {
  invalid: (address, name) => !isValidIpAddress(address[name]) || (name === 'mask' && isInvalidNetMask(address[name])),
  reserved: ({ mask, ...address }, name) => {
    if (name !== 'ip' && name !== 'gateway') return false;
    const ip = address[name] ?? '';
    return !isHostAddress(ip) || checkIsNetAddress(ip, mask) || checkIsBroadcastAddress(ip, mask);
  },
  apart: ({ ip, mask, gateway = '' }, name) => name === 'gateway' && getGateway(ip, mask) !== getGateway(gateway, mask),
  same: ({ ip, gateway }, name) => name === 'gateway' && ip === gateway,
};

/** Returns the first fault of some fields, or undefined. `allowed`: faults to ignore. */
const findFault = (address: Address, fields: Name[], allowed: readonly Fault[] = []) => {
  for (const fault of Object.keys(isWrong) as Fault[]) {
    if (allowed.includes(fault)) continue;
    const name = fields.find((field) => isWrong[fault](address, field));
    if (name) return { name, fault };
  }
  return undefined;
};

const fieldsOf = (address: Address) => names.filter((name) => address[name] !== undefined);

/** Returns the first fault, in the order in which users are told of them. `allowed`: faults to ignore. */
export const addressFault = (address: Address, allowed?: readonly Fault[]) =>
  findFault(address, fieldsOf(address), allowed);

/**
 * Returns the mask and gateway to show once the user has typed the IP address `ip`. Fills empty fields with the usual
 * values. Replaces both if the address has moved to another subnet and they don't fit there. Otherwise keeps them.
 * `before`: the fields when the user began to type. `allowed`: faults to ignore.
 */
const maskAndGatewayFor = (
  ip: string,
  before: Address,
  allowed?: readonly Fault[],
): Pick<Address, 'mask' | 'gateway'> => {
  const { mask, gateway } = before;
  const isNewAddress = ip !== before.ip && isValidIpAddress(ip);
  if (!isNewAddress) return { mask, gateway };
  // Values that fit together stay: the user typed them, or they are the device's own.
  const fields = fieldsOf(before).filter((name) => name !== 'dns');
  if (!findFault({ ...before, ip }, fields, allowed)) return { mask, gateway };

  // A mask or gateway that was typed before the address stays.
  if (!before.ip) {
    const usedMask = mask || createDefaultMaskIp(ip);
    return { mask: usedMask, gateway: gateway || getGateway(ip, usedMask) };
  }
  const usualGateway = getGateway(ip, mask);
  const isSameSubnet = !!usualGateway && usualGateway === getGateway(before.ip, mask);
  if (isSameSubnet) return { mask, gateway: gateway || usualGateway };
  return { mask: createDefaultMaskIp(ip), gateway: createDefaultGatewayIp(ip) };
};

const texts: Record<Name, { label: string; example: string }> = {
  ip: { label: 'createNet.ipAddr', example: '192.168.1.10' },
  mask: { label: 'createNet.netmask', example: '255.255.255.0' },
  gateway: { label: 'createNet.gateway', example: '192.168.1.1' },
  dns: { label: 'createNet.dns', example: '192.168.1.1' },
};

const complaints: Record<Fault, string> = {
  invalid: 'components.needsIp',
  reserved: 'components.reservedAddress',
  apart: 'components.gatewayApart',
  same: 'components.gatewaySame',
};

/** Has a dot, which the phone's other number pads may lack. */
export const addressKeyboard = platformName === 'ios' ? 'numbers-and-punctuation' : 'numeric';

type Props = {
  value: Address;
  onChange: (address: Address) => void;
  allowed?: readonly Fault[];
  labels?: Partial<Record<Name, string>>;
  /** False: a new address doesn't change mask and gateway. */
  fills?: boolean;
  /** The user has pressed "Save", so that empty fields are errors, too. */
  isChecked?: boolean;
  disabled?: boolean;
};

/**
 * Fields for an IP address, its mask, gateway and name server. Typing the address fills in mask and gateway, unless
 * `fills` is false. Each field shows its fault once the user has left it, all of them with `isChecked`.
 */
export function AddressFields({ value, onChange, allowed, labels, fills = true, isChecked, disabled }: Props) {
  const [leftFields, setLeftFields] = useState<readonly Name[]>([]);
  const before = useRef(value);
  const changeField = (name: Name, text: string) => {
    const typedAddress = { ...value, [name]: text };
    if (name !== 'ip' || !fills) return onChange(typedAddress);
    // Filled in while typing, so that the gateway is there when the user goes on to its field.
    const { mask, gateway } = maskAndGatewayFor(text, before.current, allowed);
    onChange({ ...typedAddress, mask, ...(value.gateway !== undefined && { gateway }) });
  };
  const complaintOf = (name: Name) => {
    const isShown = isChecked || (value[name] && leftFields.includes(name));
    if (!isShown) return undefined;
    const { fault } = findFault(value, [name], allowed) ?? {};
    return fault && I18n.t(name === 'mask' ? 'components.needsMask' : complaints[fault]);
  };
  return fieldsOf(value).map((name) => (
    <Field key={name} label={labels?.[name] ?? I18n.t(texts[name].label)} error={complaintOf(name)}>
      <Input
        value={value[name]}
        onChangeText={(text) => changeField(name, text.trim())}
        onFocus={() => {
          before.current = value;
        }}
        onBlur={() => setLeftFields([...leftFields, name])}
        placeholder={texts[name].example}
        keyboardType={addressKeyboard}
        editable={!disabled}
      />
    </Field>
  ));
}
