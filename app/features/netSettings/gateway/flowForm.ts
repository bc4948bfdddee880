import { I18n } from '#/core/text/I18n';
import { entriesOf, isSameLine } from '#/model/wan/lineEntries';
import type { FlowControl } from '#/services/device/flowControl';

export type Band = { ifname: string; downloadBand: string; uploadBand: string };
type FlowForm = { isOn: boolean; bands: Band[] };

const BRIDGE_PREFIX = 'br-';
export const lineOfBand = ({ ifname }: Band) => ifname.replace(BRIDGE_PREFIX, '').toUpperCase();
const bridgeOf = ({ ifname }: Band) => (ifname.includes(BRIDGE_PREFIX) ? ifname : BRIDGE_PREFIX + ifname);

const freshBand = (ifname: string): Band => ({ ifname, uploadBand: '100', downloadBand: '100' });

/** Returns the form, with an entry for each of the gateway's lines, even if the document has none yet. */
export const flowFormOf = ({ tcSwitch, list = [] }: FlowControl, lineCount = 0): FlowForm => {
  const names = Array.from({ length: lineCount }, (_, index) => `br-wan${index}`);
  const lineBands = entriesOf(names, list, ({ ifname }) => ifname, freshBand);
  return { isOn: tcSwitch === 'on' && !!list.length, bands: [...new Set([...list, ...lineBands])] };
};

export const isSameFlow = (a: FlowForm, b: FlowForm) =>
  a.isOn === b.isOn &&
  a.bands.every((band, index) => {
    const otherBand = b.bands[index];
    return band.downloadBand === otherBand?.downloadBand && band.uploadBand === otherBand.uploadBand;
  });

const MAX_MBPS = 10000;

const bandFault = (text: string, emptyKey: string): string | undefined => {
  if (!text.trim()) return I18n.t(emptyKey);
  const isWhole = /^[1-9]\d*$/.test(text.trim()) && Number(text) <= MAX_MBPS;
  return isWhole ? undefined : I18n.t('createNet.input1_10000tip');
};

/** Returns the errors of each line. */
export const flowFaults = ({ isOn, bands }: FlowForm) => {
  if (!isOn) return [];
  return bands.map(({ downloadBand, uploadBand }) => ({
    downloadBand: bandFault(downloadBand, 'createNet.inputDownlinkBand'),
    uploadBand: bandFault(uploadBand, 'createNet.inputUpBand'),
  }));
};

/**
 * Writes what the user has changed since `formBefore` into the gateway's `document`: the speeds of the Internet lines
 * (`bands`), and whether clients share them fairly (`isOn`). `openedDocument`: the document when the form was opened.
 * Throws if `document` is incomplete.
 */
export const withFlow = (
  document: FlowControl,
  { isOn, bands }: FlowForm,
  openedDocument: FlowControl,
  formBefore = flowFormOf(openedDocument, bands.length),
): void => {
  // An incomplete document would delete the limits of all lines.
  if (!document.tcSwitch) throw new Error(I18n.t('createNet.getFlowInfoFailed'));
  const currentBands = document.list ?? [];
  const findLine = (lineBands: Band[], line: Band) => lineBands.find(({ ifname }) => isSameLine(ifname, line.ifname));
  for (const [index, band] of bands.entries()) {
    const downloadBand = band.downloadBand.trim();
    const uploadBand = band.uploadBand.trim();
    const currentBand = findLine(currentBands, band);
    if (currentBand) {
      const oldBand = formBefore.bands[index];
      if (band.downloadBand !== oldBand?.downloadBand) currentBand.downloadBand = downloadBand;
      if (band.uploadBand !== oldBand?.uploadBand) currentBand.uploadBand = uploadBand;
    } else if (!findLine(openedDocument.list ?? [], band)) {
      // A line that was removed meanwhile isn't added again.
      currentBands.push({ ...band, downloadBand, uploadBand });
    }
  }
  // While the lines are shared, the gateway knows each by its bridge, such as "br-wan".
  if (isOn) for (const band of currentBands) band.ifname = bridgeOf(band);
  if (isOn !== formBefore.isOn) document.tcSwitch = isOn ? 'on' : 'off';
  // The form has no switch for this one: it is always off.
  document.p2pSwtich = 'off';
  document.list = currentBands;
};
