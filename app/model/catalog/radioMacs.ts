/** The bytes of plain hexadecimal digits; the first colon and the first dot are skipped. */
export const getMacBytes = (text: string): number[] =>
  (text.replace(':', '').replace('.', '').match(/..?/g) ?? []).map((digits) => Number.parseInt(digits, 16));

export const getMacString = (bytes: number[]): string =>
  bytes.map((byte) => (byte & 255).toString(16).padStart(2, '0')).join(':');

type Edit = (bytes: number[]) => void;
const edit =
  (index: number, change: (byte: number) => number): Edit =>
  (bytes) => {
    bytes[index] = change(bytes[index] ?? 0);
  };
const markLocal = edit(0, (byte) => byte | 0x02);
const markSecond = edit(0, (byte) => (byte | 0x02) ^ 0x04);

/** The one home bridge that derives its radio MACs by rules of its own. */
const OWN_RULES_MODEL = 'ZO-K1';

/**
 * Returns a radio's MAC: the bridge's own plus `offset`, with `edits`. Returns '' if `baseMac` isn't a MAC with colons
 * or plain digits.
 */
const radioMac = (baseMac: string, offset: number, edits: Edit[]): string => {
  const digits = (baseMac ?? '').replaceAll(':', '');
  if (!/^[\da-f]{12}$/i.test(digits)) return '';
  const sum = (Number.parseInt(digits, 16) + offset) % 2 ** 48;
  const bytes = getMacBytes(sum.toString(16).padStart(12, '0'));
  for (const change of edits) change(bytes);
  return getMacString(bytes);
};

/** The BSSID of a home bridge at 2.4 GHz. */
export const getHomeBridge2GMac = (model: string, baseMac: string): string =>
  model === OWN_RULES_MODEL
    ? radioMac(baseMac, 2, [markLocal, edit(3, (byte) => byte & 0x0f)])
    : radioMac(baseMac, 2, [markSecond, edit(1, (byte) => byte | 0x10)]);

/** The BSSID of a home bridge at 5 GHz. */
export const getHomeBridge5GMac = (model: string, baseMac: string): string =>
  model === OWN_RULES_MODEL
    ? radioMac(baseMac, 3, [markSecond])
    : radioMac(baseMac, 2, [markSecond, edit(1, (byte) => byte & ~0x10)]);
