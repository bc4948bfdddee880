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

/** Returns the line switched on or off. Its other settings are those of the router, not what the user has typed. */
export const switchLine = (line: WanRouteLine, isOn: boolean): WanConfig => {
  const entry = entryOf(line);
  if (!isOn) return { ...entry, proto: 'none' };
  return entry.proto === 'none' ? { ...entry, proto: 'dhcp' } : entry;
};

/** Returns the lines as they would be with these entries. */
export const linesWith = (wan: WanRouteLine[], entries: RouterEntries): WanRouteLine[] =>
  wan.map((line) => ({ ...line, config: entries[line.name] }));

/** Returns the entries that differ from the lines. */
export const changedLines = ({ wan }: Pick<RouterLines, 'wan'>, entries: RouterEntries): RouterEntries => {
  const changes: RouterEntries = {};
  for (const line of wan) {
    const entry = entries[line.name];
    if (entry && !isSameConfig(entry, entryOf(line))) changes[line.name] = entry;
  }
  return changes;
};

/**
 * Returns the settings to write for a router's Internet lines. Fields that the user has changed since `seenLines` have
 * his values (`entries`), the others the router's present ones. A line whose type has changed is written whole, as he
 * sees it.
 */
export const editCurrentLines = (
  currentLines: WanRouteLine[],
  seenLines: WanRouteLine[],
  entries: RouterEntries,
): RouterEntries => {
  const findEntry = (lines: WanRouteLine[], lineName: string) => {
    const line = lines.find(({ name }) => name === lineName);
    return line && entryOf(line);
  };
  const newEntries: RouterEntries = {};
  for (const [name, entry] of Object.entries(entries)) {
    const currentEntry = findEntry(currentLines, name);
    const seenEntry = findEntry(seenLines, name);
    const isSameType = currentEntry?.proto === entry.proto && seenEntry?.proto === entry.proto;
    const unchangedFields = isSameType ? shownFields.filter((field) => entry[field] === seenEntry?.[field]) : [];
    const currentValues = Object.fromEntries(unchangedFields.map((field) => [field, currentEntry?.[field]]));
    newEntries[name] = { ...entry, ...currentValues };
  }
  return newEntries;
};

/** Says what the changes mean for the router's VPN. `vpnInterface`: the interface on which the VPN is reached. */
export const vpnWarning = (
  wan: WanRouteLine[],
  before: RouterEntries,
  changes: RouterEntries,
  vpnInterface?: string,
): string | undefined => {
  const vpnLine = wan.find(({ intfName }) => intfName && kovShortIntfName(intfName) === vpnInterface);
  const nextLine = vpnLine && changes[vpnLine.name];
  if (!nextLine) return undefined;
  // A line that dials in has an interface of its own.
  const dialedIn = before[vpnLine.name]?.proto === 'pppoe';
  const dialsIn = nextLine.proto === 'pppoe';
  const losesInterface = nextLine.proto === 'none' || dialedIn !== dialsIn;
  return I18n.t(losesInterface ? 'createNet.vpnLineChanges' : 'createNet.vpnServerMoves');
};

const usedLinesOf = (entries: RouterEntries) => Object.values(entries).filter(({ proto }) => proto !== 'none');

/** Returns why the lines can't be saved, or undefined if they can. */
export const routerFault = ({ lan, wan }: RouterLines, entries: RouterEntries): string | undefined => {
  const lines = usedLinesOf(entries);
  if (!lines.length) return I18n.t('createNet.oneLineStays');
  const ranges = lan.map(({ ip, mask }) => ({ ipaddr: ip, netmask: mask }));
  return lineFault(lines, { lan: ranges }, wan.map(entryOf));
};

/** Whether the router has its lines as these entries say. */
export const hasEntries = ({ wan }: RouterLines, entries: RouterEntries): boolean => {
  const currentLines = wan.filter(({ name }) => entries[name]).map(entryOf);
  const isStillOn = ({ wanName = '', proto }: WanConfig) => entries[wanName]?.proto === 'none' && proto !== 'none';
  if (currentLines.some(isStillOn)) return false;
  const usedNames = usedLinesOf(entries).map(({ wanName = '' }) => wanName);
  const usedLines = currentLines.filter(({ wanName = '' }) => usedNames.includes(wanName));
  return !checkWanLines(usedNames, { wanConfigMap: entries }, usedLines).isConfigChange;
};
