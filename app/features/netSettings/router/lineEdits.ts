import { I18n } from '#/core/text/I18n';
import { checkWanLines } from '#/model/wan/checkWanLines';
import { lineFields } from '#/model/wan/lineFields';
import type { WanConfig, WanRouteLine } from '#/model/wan/WanConfig';
import { kovShortIntfName } from '#/services/device/kov/interfaces';
import { isSameConfig, lineFault, shownFields } from '../gateway/lines';
import type { RouterLines } from './routerLines';

/** By the lines' names. A line with the `proto` "none" isn't in use. */
export type RouterEntries = Record<string, WanConfig>;

/** A router's line as its form shows it. */
export const entryOf = ({ name, config = {} }: WanRouteLine): WanConfig => {
  const reportedLine = { ...config, user: config.user ?? config.username };
  const fields = Object.fromEntries(lineFields.map((field) => [field, reportedLine[field] ?? '']));
  return { ...fields, wanName: name, proto: config.proto, vlanTagging: false, vlanId: '' };
};

/** Drops what the user has typed for the line. */
export const switchLine = (line: WanRouteLine, on: boolean): WanConfig => {
  const entry = entryOf(line);
  if (!on) return { ...entry, proto: 'none' };
  return entry.proto === 'none' ? { ...entry, proto: 'dhcp' } : entry;
};

/** The lines as they would be with these entries. */
export const linesWith = (wan: WanRouteLine[], entries: RouterEntries): WanRouteLine[] =>
  wan.map((line) => ({ ...line, config: entries[line.name] }));

export const changedLines = ({ wan }: Pick<RouterLines, 'wan'>, entries: RouterEntries): RouterEntries =>
  Object.fromEntries(
    wan.flatMap((line) => {
      const entry = entries[line.name];
      return entry && !isSameConfig(entry, entryOf(line)) ? [[line.name, entry]] : [];
    }),
  );

/** Applies what the user has changed to the lines as the router has them now. */
export const editCurrentLines = (
  currentLines: WanRouteLine[],
  opened: WanRouteLine[],
  entries: RouterEntries,
): RouterEntries => {
  const find = (lines: WanRouteLine[], name: string) => lines.filter((line) => line.name === name).map(entryOf)[0];
  return Object.fromEntries(
    Object.entries(entries).map(([name, entry]) => {
      const [currentLine, before] = [find(currentLines, name), find(opened, name)];
      const isSameKind = currentLine?.proto === entry.proto && before?.proto === entry.proto;
      const kept = isSameKind ? shownFields.filter((field) => entry[field] === before?.[field]) : [];
      return [name, { ...entry, ...Object.fromEntries(kept.map((field) => [field, currentLine?.[field]])) }];
    }),
  );
};

/** What the changes mean for the router's VPN. `listensOn`: the VPN's interface. */
export const vpnWarning = (
  wan: WanRouteLine[],
  before: RouterEntries,
  changed: RouterEntries,
  listensOn?: string,
): string | undefined => {
  const vpnLine = wan.find(({ intfName }) => intfName && kovShortIntfName(intfName) === listensOn);
  const nextLine = vpnLine && changed[vpnLine.name];
  if (!nextLine) return undefined;
  // A line that dials in has an interface of its own.
  const isMoved =
    nextLine.proto === 'none' || (before[vpnLine.name]?.proto === 'pppoe') !== (nextLine.proto === 'pppoe');
  return I18n.t(isMoved ? 'createNet.vpnLineChanges' : 'createNet.vpnServerMoves');
};

const inUse = (entries: RouterEntries) => Object.values(entries).filter(({ proto }) => proto !== 'none');

export const routerFault = ({ lan, wan }: RouterLines, entries: RouterEntries): string | undefined => {
  const lines = inUse(entries);
  if (!lines.length) return I18n.t('createNet.oneLineStays');
  const ranges = lan.map(({ ip, mask }) => ({ ipaddr: ip, netmask: mask }));
  return lineFault(lines, { lan: ranges }, wan.map(entryOf));
};

/** Whether the router has the lines as they were wanted. */
export const hasEntries = ({ wan }: RouterLines, wanted: RouterEntries): boolean => {
  const currentLines = wan.filter(({ name }) => wanted[name]).map(entryOf);
  const isOff = ({ wanName = '', proto }: WanConfig) => wanted[wanName]?.proto !== 'none' || proto === 'none';
  const names = inUse(wanted).map(({ wanName = '' }) => wanName);
  const used = currentLines.filter(({ wanName = '' }) => names.includes(wanName));
  return currentLines.every(isOff) && !checkWanLines(names, { wanConfigMap: wanted }, used).isConfigChange;
};
