import { Constant } from '#/core/constants/Constant';
import { isValidIpAddress } from '#/core/helpers/ipv4';
import { settings } from '#/core/settings';
import { I18n } from '#/core/text/I18n';

export type Validity = { isValid: boolean; msg: string };
export type NameResult = { success: boolean; message: string };

/** Checks an administrator password for devices. They take no signs that need quoting. */
export const checkKestroPassword = (password: string): Validity => {
  const faultKey = (): string | undefined => {
    const edition = Constant.isIntlVersion() ? 'En' : '';
    const factoryPassword = settings.deviceFactoryPassword;
    if (password.length < 8) return 'utils.devPwdMinLen8';
    if (password.length >= 31) return 'utils.devPwdMaxLen31';
    if (!/^(?!.*['"\\])[!-~]+$/.test(password)) return `utils.devPwdOnlyContainCharNum${edition}`;
    if (factoryPassword && password.includes(factoryPassword)) return 'utils.devPwdNoPelvo';
    if (/^(?:\d+|[a-z]+)$/i.test(password)) return `utils.devPwdNoAllCharAndNum${edition}`;
    return undefined;
  };
  const key = faultKey();
  return { isValid: !key, msg: key ? I18n.t(key) : '' };
};

/** Home routers follow the same rule. */
export const checkHomeKestroPassword = checkKestroPassword;

export const checkVUPass = (password: string): boolean => checkKestroPassword(password).isValid;

type Rule = { allowed: RegExp; empty: string; refused: string; bytes?: [number, number] };

const WORD = /^[\u4e00-\u9fa5\w@-]+$/;

const rules = {
  progectName: {
    allowed: /^[\u4e00-\u9fa5\w@\s-]+$/,
    empty: 'validate.projectNotNull',
    refused: 'validate.projectNameRules',
  },
  description: { allowed: WORD, empty: 'validate.remarkNotNull', refused: 'validate.remarkRules' },
  scheme: { allowed: WORD, empty: 'validate.schemeNotNull', refused: 'validate.schemeRules' },
  phone: { allowed: /^1\d{10}$/, empty: 'validate.phoneNull', refused: 'validate.phoneRules' },
  phoneIntl: {
    allowed: /^\+?\(?\d{3}\)?[-\s.]?\d{3}[-\s.]?\d{0,26}$/m,
    empty: 'validate.phoneNull',
    refused: 'validate.phoneRules',
  },
  companyName: {
    allowed: WORD,
    empty: 'validate.companyNotNull',
    refused: 'validate.companyNameRules',
    bytes: [12, 96],
  },
  userName: { allowed: WORD, empty: 'validate.userNameNotNull', refused: 'validate.userNameRules' },
} satisfies Record<string, Rule>;

export type NameKind = keyof typeof rules;

const noFault: NameResult = { success: true, message: '' };
const faultOf = (key: string): NameResult => ({ success: false, message: I18n.t(key) });

/** Checks the characters, and the length in UTF-8. `model/validateName` checks whether a project's name is taken. */
export const checkName = (text: string, kind: NameKind): NameResult => {
  const rule: Rule = rules[kind];
  const [least, maxLength] = rule.bytes ?? [1, 32];
  const { length } = new TextEncoder().encode(text);
  if (!text) return faultOf(rule.empty);
  if (kind === 'progectName' && text !== text.trim()) return faultOf(rule.refused);
  return rule.allowed.test(text) && length >= least && length <= maxLength ? noFault : faultOf(rule.refused);
};

export const validatePhone = (text: string, kind: NameKind = 'phone'): NameResult => {
  const rule: Rule = rules[kind];
  if (!text) return faultOf(rule.empty);
  return rule.allowed.test(text) ? noFault : faultOf(rule.refused);
};

export const validateCompNameIntl = (text: string): NameResult => {
  if (!text) return faultOf('validate.companyNotNull');
  return text.length <= 64 ? noFault : faultOf('staffCompany.nameLimit');
};

/** A company may have no phone number. */
export const validateCompPhoneIntl = (
  text: string,
): { successPhone: boolean; messagePhone: string; message: string } => {
  const { success, message } = text ? validatePhone(text, 'phoneIntl') : noFault;
  return { successPhone: success, messagePhone: message, message };
};

const HOST =
  /^(?:(?:[a-z\d\u00a1-\uffff](?:[a-z\d\u00a1-\uffff-]*[a-z\d\u00a1-\uffff])?\.)+[a-z\u00a1-\uffff][a-z\d\u00a1-\uffff-]+)$/i;

/** An http or https address with a host. */
export const checkUrl = (text: string): boolean => {
  const host = /^https?:\/\/([^\s/?#:@]+)(?::\d{1,5})?(?:[/?#]\S*)?$/i.exec(text)?.[1];
  return !!host && (HOST.test(host) || isValidIpAddress(host));
};

const isLine = (text: string, maxLength: number) => new RegExp(`^[^\\p{Cc}<>]{1,${maxLength}}$`, 'u').test(text);

export const isValidReportName = (text: string): boolean => isLine(text, 64);
export const isValidDeviceName = (text: string): boolean => isLine(text, 32);
export const isValidCopyRight = (text: string): boolean => isLine(text, 128);
