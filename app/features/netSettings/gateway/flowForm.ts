import { I18n } from '#/core/text/I18n';
import { entriesOf, isSameLine } from '#/model/wan/lineEntries';
import type { FlowControl } from '#/services/device/flowControl';

export type Band = { ifname: string; downloadBand: string; uploadBand: string };
type FlowForm = { open: boolean; list: Band[] };

const BRIDGE_PREFIX = 'br-';
export const lineOfBand = ({ ifname }: Band) => ifname.replace(BRIDGE_PREFIX, '').toUpperCase();
const bridgeOf = ({ ifname }: Band) => (ifname.includes(BRIDGE_PREFIX) ? ifname : BRIDGE_PREFIX + ifname);

const freshBand = (ifname: string): Band => ({ ifname, uploadBand: '100', downloadBand: '100' });

/** Has an entry for each of the gateway's lines, even if the document has none yet. */
export const flowFormOf = ({ tcSwitch, list = [] }: FlowControl, lines = 0): FlowForm => {
  const names = Array.from({ length: lines }, (_, index) => `br-wan${index}`);
  const all = entriesOf(names, list, ({ ifname }) => ifname, freshBand);
  return { open: tcSwitch === 'on' && !!list.length, list: [...new Set([...list, ...all])] };
};

export const isSameFlow = (a: FlowForm, b: FlowForm) =>
  a.open === b.open &&
  a.list.every((band, index) => {
    const other = b.list[index];
    return band.downloadBand === other?.downloadBand && band.uploadBand === other.uploadBand;
  });

const MAX_MBPS = 10000;

const bandFault = (text: string, emptyKey: string): string | undefined => {
  if (!text.trim()) return I18n.t(emptyKey);
  const isWhole = /^[1-9]\d*$/.test(text.trim()) && Number(text) <= MAX_MBPS;
  return isWhole ? undefined : I18n.t('createNet.input1_10000tip');
};

export const flowFaults = ({ open, list }: FlowForm) =>
  open
    ? list.map(({ downloadBand, uploadBand }) => ({
        downloadBand: bandFault(downloadBand, 'createNet.inputDownlinkBand'),
        uploadBand: bandFault(uploadBand, 'createNet.inputUpBand'),
      }))
    : [];

/** Writes what the user has changed since `before` into the document. `opened`: the document when the form was opened. */
export const withFlow = (
  document: FlowControl,
  { open, list }: FlowForm,
  opened: FlowControl,
  before = flowFormOf(opened, list.length),
): void => {
  // An incomplete document would delete the limits of all lines.
  if (!document.tcSwitch) throw new Error(I18n.t('createNet.getFlowInfoFailed'));
  const current = document.list ?? [];
  const find = (among: Band[], band: Band) => among.find(({ ifname }) => isSameLine(ifname, band.ifname));
  for (const [index, band] of list.entries()) {
    const currentBand = find(current, band);
    const wanted = { ...band, downloadBand: band.downloadBand.trim(), uploadBand: band.uploadBand.trim() };
    // A line that was removed meanwhile isn't added again.
    if (!currentBand && !find(opened.list ?? [], band)) current.push(wanted);
    for (const field of ['downloadBand', 'uploadBand'] as const) {
      if (currentBand && band[field] !== before.list[index]?.[field]) currentBand[field] = wanted[field];
    }
  }
  if (open) for (const band of current) band.ifname = bridgeOf(band);
  if (open !== before.open) document.tcSwitch = open ? 'on' : 'off';
  Object.assign(document, { p2pSwtich: 'off', list: current });
};
