import type { KeyboardTypeOptions } from 'react-native';
import { addressKeyboard } from '#/components/form/AddressFields';
import { isValidIpAddress } from '#/core/helpers/ipv4';
import { I18n } from '#/core/text/I18n';
import { isPureNumbers } from '#/model/validators';

/** One field in the form of a new row. */
export type EntryField = {
  name: string;
  /** The keys of its label and its placeholder. */
  label: string;
  hint?: string;
  isRequired?: boolean;
  maxLength?: number;
  keyboard?: KeyboardTypeOptions;
  kind?: 'text' | 'lines' | 'secret' | 'deviceType';
  /** Returns the key of the error text, or undefined if the text is valid. */
  check?: (text: string) => string | undefined;
};

export type Entry = Record<string, string>;

const MAX_COUNT = 10000;

export const isCount = (text: string) => isPureNumbers(text) && Number(text) >= 1 && Number(text) <= MAX_COUNT;

const isMac = (text: string) =>
  /^(?:[\da-f]{2}([:-]?)(?:[\da-f]{2}\1){4}[\da-f]{2}|(?:[\da-f]{4}\.){2}[\da-f]{4})$/i.test(text);

/** Returns a check that gives the text `key` unless a field is valid. */
const errorUnless = (isValid: (text: string) => boolean, key: string) => (text: string) =>
  isValid(text) ? undefined : key;

/** The fields for a member of the team, for a model with its number, and for a single device. */
export const entryForms = {
  projectMember: [
    {
      name: 'username',
      label: 'deliveryReport.name',
      hint: 'deliveryReport.pleaseInputMembersName',
      isRequired: true,
      maxLength: 32,
    },
    { name: 'title', label: 'deliveryReport.duty', hint: 'deliveryReport.pleaseInputDuty', maxLength: 32 },
    {
      name: 'phone',
      label: 'account.phoneNumber',
      hint: 'deliveryReport.pleaseInputPhoneNum',
      keyboard: 'phone-pad',
      maxLength: 20,
      check: errorUnless(isPureNumbers, 'deliveryReport.onlyDigits'),
    },
  ],
  deviceList: [
    { name: 'productClass', label: 'device.deviceClass', isRequired: true, maxLength: 32 },
    { name: 'productType', label: 'deliveryReport.deviceKind', isRequired: true, kind: 'deviceType' },
    {
      name: 'amount',
      label: 'common.num',
      hint: 'deliveryReport.countHint',
      isRequired: true,
      maxLength: 5,
      keyboard: 'number-pad',
      check: errorUnless(isCount, 'deliveryReport.countRule'),
    },
    {
      name: 'remark',
      label: 'deliveryReport.productDescription',
      hint: 'deliveryReport.inputProductDescription',
      kind: 'lines',
      maxLength: 50,
    },
  ],
  deviceDetailList: [
    { name: 'productClass', label: 'device.deviceClass', isRequired: true, maxLength: 32 },
    { name: 'productType', label: 'deliveryReport.deviceKind', isRequired: true, kind: 'deviceType' },
    { name: 'sn', label: 'deliveryReport.serialNum', isRequired: true, maxLength: 32 },
    { name: 'aliasName', label: 'deliveryReport.alias', maxLength: 32 },
    {
      name: 'mac',
      label: 'deliveryReport.macAddr',
      maxLength: 17,
      check: errorUnless(isMac, 'deliveryReport.macRule'),
    },
    {
      name: 'localIp',
      label: 'deliveryReport.IPAddr',
      keyboard: addressKeyboard,
      check: errorUnless(isValidIpAddress, 'deliveryReport.ipRule'),
    },
    { name: 'webName', label: 'deliveryReport.webAccount', maxLength: 32 },
    { name: 'webPassword', label: 'deliveryReport.webPassword', kind: 'secret', maxLength: 64 },
    { name: 'telnetName', label: 'deliveryReport.telnetAccount', maxLength: 32 },
    { name: 'telnetPassword', label: 'deliveryReport.telnetPassword', kind: 'secret', maxLength: 64 },
  ],
} satisfies Record<string, EntryField[]>;

export type EntryKind = keyof typeof entryForms;

export const entryTitles: Record<EntryKind, string> = {
  projectMember: 'deliveryReport.addTeamMember',
  deviceList: 'deliveryReport.addDev',
  deviceDetailList: 'deliveryReport.addDevDetail',
};

export const emptyEntry = (kind: EntryKind): Entry =>
  Object.fromEntries(entryForms[kind].map(({ name }) => [name, '']));

/** Returns the field's error for the user, or undefined. */
export const faultOf = ({ isRequired, check }: EntryField, text: string): string | undefined => {
  if (!text.trim()) return isRequired ? I18n.t('deliveryReport.required') : undefined;
  const key = check?.(text.trim());
  return key && I18n.t(key);
};
