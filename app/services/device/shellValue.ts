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
 * The one way for a value into a command line that a device runs: `` `ping -c 2 ${shellValue('ipv4', address)}` ``.
 * Throws for whatever has not exactly the named form. None of the forms lets a sign through that a shell reads.
 */
export const shellValue = (form: keyof typeof forms, value: unknown): string => {
  if (isShellValue(form, value)) return value;
  throw new Error(`not a valid ${form}: ${value}`);
};
