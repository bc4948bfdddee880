import { isValidIpAddress } from '#/core/helpers/ipv4';

const forms = {
  ipv4: isValidIpAddress,
  id: (text: string) => /^[A-Za-z0-9_-]+$/.test(text),
  url: (text: string) => /^https?:\/\/[A-Za-z0-9.-]+(:\d{1,5})?(\/[A-Za-z0-9._/-]*)?$/.test(text),
  /** As routers name them: "GigabitEthernet 0/1". */
  interface: (text: string) => /^[\w./-]+( [\w./-]+)*$/.test(text),
  hostName: (text: string) => /^[\p{L}\p{M}\p{N}_.-]{1,63}$/u.test(text),
};

export const isShellValue = (form: keyof typeof forms, value: unknown): value is string =>
  typeof value === 'string' && forms[form](value);

/**
 * Use this for every value in a command line that a device runs: `` `ping -c 2 ${shellValue('ipv4', address)}` ``.
 * Throws if the value doesn't have the named form. No form allows characters that a shell interprets.
 */
export const shellValue = (form: keyof typeof forms, value: unknown): string => {
  if (isShellValue(form, value)) return value;
  throw new Error(`not a valid ${form}: ${value}`);
};
