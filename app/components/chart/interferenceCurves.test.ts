import { Colors } from '#/core/constants/Colors';
import { type CurveTab, type InterfereScanEntry, interferenceCurves } from './interferenceCurves';

const scanEntry = (channel: number, cw: 0 | 1 | 2, rssi: number, ssid = 'Other'): InterfereScanEntry => ({
  type: channel > 14 ? '5G' : '2.4G',
  channel,
  cw,
  rssi,
  ssid,
});

test.each<[CurveTab, InterfereScanEntry, Record<number, number>]>([
  ['2.4G', scanEntry(6, 0, -40), { 5: -100, 7: -40, 9: -100 }],
  ['2.4G', scanEntry(1, 1, -60), { 0: -70, 2: -60, 6: -100 }],
  ['2.4G', scanEntry(14, 0, -60), { 13: -100, 15: -60 }],
  ['5.2G', scanEntry(36, 2, -50), { 0: -62, 2: -50, 6: -100 }],
  ['5.8G', scanEntry(165, 2, -50), { 8: -100, 12: -50, 16: -100 }],
])('%s: %j stands as an arch', (tab, entry, arch) => {
  const { series } = interferenceCurves(tab, [entry]);
  const drawnArch = Object.fromEntries(
    series[0]?.data.flatMap((value, slot) => (value === null ? [] : [[slot, value]])) ?? [],
  );
  expect(drawnArch).toEqual(arch);
});

test('channels between the bands are left out, and the own Wi-Fi keeps its colour', () => {
  const scan = [
    scanEntry(100, 0, -40),
    ...Array.from({ length: 13 }, (_, i) => scanEntry(6, 0, -37, `Other ${i}`)),
    scanEntry(6, 0, -50, 'Own'),
  ];
  expect(interferenceCurves('5.2G', scan)).toMatchObject({ series: [], top: -10 });
  const { series, bars, top } = interferenceCurves('2.4G', scan, 'Own');
  expect([series.at(-1)?.color, series[0]?.color, series[12]?.color]).toEqual([
    Colors.success5,
    Colors.primary5,
    Colors.primary5,
  ]);
  expect([bars[7], top]).toEqual([14, -30]);
});
