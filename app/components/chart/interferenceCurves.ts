import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';

/** A Wi-Fi that the phone heard. `cw`: its channel's width, 0 for 20, 1 for 40, 2 for 80 MHz. */
export type InterfereScanEntry = { type: string; channel: number; rssi: number; cw: 0 | 1 | 2; ssid: string };

export type CurveTab = '2.4G' | '5.8G' | '5.2G';

const numbers = (first: number, last: number, step: number) =>
  Array.from({ length: (last - first) / step + 1 }, (_, index) => first + index * step);

/**
 * Every band is an axis of slots, each with the number of a channel or without a label. `halfWidths`: over how many
 * slots on each side a Wi-Fi of 20, 40 or 80 MHz disturbs others.
 */
const bands = {
  '2.4G': { type: '2.4G', first: -1, step: 1, channels: numbers(1, 13, 1), slots: 17, halfWidths: [2, 4, 8] },
  '5.8G': { type: '5G', first: 141, step: 2, channels: numbers(149, 165, 4), slots: 17, halfWidths: [1, 2, 4] },
  '5.2G': { type: '5G', first: 32, step: 2, channels: numbers(36, 64, 4), slots: 19, halfWidths: [1, 2, 4] },
} as const;

export const curveTabs: CurveTab[] = ['2.4G', '5.8G', '5.2G'];

const isWithin = (tab: CurveTab, { type, channel }: InterfereScanEntry) => {
  const { type: band, channels } = bands[tab];
  return type === band && (band === '2.4G' || (channel >= (channels[0] ?? 0) && channel <= (channels.at(-1) ?? 0)));
};

const slotOf = (tab: CurveTab, channel: number) => {
  const { first, step, slots, channels } = bands[tab];
  const slot = (channel - first) / step;
  const isOnAxis = tab === '2.4G' ? slot >= 0 && slot < slots : channels.includes(channel);
  return isOnAxis ? slot : undefined;
};

const FLOOR_DBM = -100;

/**
 * Returns the points of the arch that the chart draws for a Wi-Fi, one entry for each slot of the axis. The arch has
 * its top, the signal strength, at the Wi-Fi's channel, and a foot on each side, where it stops disturbing others. If
 * the axis ends before a foot, its last slot has the arch's height there, except for channels of 20 MHz (`cw` 0). All
 * other slots are null. Returns undefined if the channel isn't on the axis.
 */
const archOf = (tab: CurveTab, { channel, rssi, cw }: InterfereScanEntry): (number | null)[] | undefined => {
  const { slots, halfWidths } = bands[tab];
  const peak = slotOf(tab, channel);
  if (peak === undefined) return undefined;
  const halfWidth = halfWidths[cw] ?? halfWidths[0];
  const values = Array<number | null>(slots).fill(null);
  values[peak] = rssi;
  for (const side of [-1, 1]) {
    const foot = peak + side * halfWidth;
    const end = side < 0 ? 0 : slots - 1;
    if (foot >= 0 && foot < slots) values[foot] = FLOOR_DBM;
    else if (cw > 0 && end !== peak)
      values[end] = Math.trunc(rssi - (rssi - FLOOR_DBM) * ((end - peak) / halfWidth) ** 2);
  }
  return values;
};

const palette = [
  ...[Colors.success5, Colors.primary5, '#C23531', '#2F4554', '#61A0A8', '#D48265', '#91C7AE'],
  ...['#749F83', '#CA8622', '#BDA29A', '#6E7074', '#546570', '#3F48CC'],
];

/** The network's own Wi-Fi always has the first colour; the others take turns. */
const colorsOf = (entries: InterfereScanEntry[], mainSsid?: string) => {
  const otherSsids = [...new Set(entries.map(({ ssid }) => ssid))].filter((ssid) => ssid !== mainSsid);
  const [mainColor, ...otherColors] = palette;
  return (ssid: string) => (ssid === mainSsid ? mainColor : otherColors[otherSsids.indexOf(ssid) % otherColors.length]);
};

export type InterferenceCurves = {
  series: { name: string; color: string; ssid: string; data: (number | null)[] }[];
  /** How many networks have their peak on each slot. */
  bars: number[];
  labels: string[];
  /** The upper end of the axis. */
  top: number;
};

/**
 * Returns what the chart of one band shows: an arch for each Wi-Fi over the channels that it disturbs, and how many
 * Wi-Fis use each channel. The Wi-Fi `mainSsid` always has the first colour.
 */
export const interferenceCurves = (
  tab: CurveTab,
  scan: InterfereScanEntry[],
  mainSsid?: string,
): InterferenceCurves => {
  const entries = scan
    .filter((entry) => isWithin(tab, entry))
    .map((entry) => ({ ...entry, ssid: entry.ssid || I18n.t('NetCheck.unknow') }));
  const colorOf = colorsOf(entries, mainSsid);
  const series = entries.flatMap((entry, index) => {
    const data = archOf(tab, entry);
    const color = colorOf(entry.ssid) ?? Colors.text3;
    return data ? [{ name: `${index + 1}`, ssid: entry.ssid, color, data }] : [];
  });

  const { first, step, slots, channels } = bands[tab];
  const bars = Array<number>(slots).fill(0);
  for (const { channel } of entries) {
    const slot = slotOf(tab, channel);
    if (slot !== undefined) bars[slot] = (bars[slot] ?? 0) + 1;
  }
  const labels = bars.map((_, slot) => {
    const channel = first + slot * step;
    return (channels as readonly number[]).includes(channel) ? `${channel}` : '';
  });
  const top = entries.length ? Math.trunc(Math.max(...entries.map(({ rssi }) => rssi)) / 10) * 10 : -10;
  return { series, bars, labels, top };
};
