import { speechOf, speechOfOption } from './figures';

test('a chart says the latest and the highest value of each line, and what was known at a moment', () => {
  const option = {
    xAxis: { type: 'category', data: ['08:00', '09:00', '10:00'] },
    yAxis: { name: 'Mbps' },
    series: [
      { name: 'Upload', data: [3, 12.345, null] },
      { name: 'Download', data: [{ value: '40.50' }, '-', 7] },
      { name: 'Limit', data: [50, 50, 50] },
      { name: 'Unread', data: [null] },
    ],
  };
  const { text, moments } = speechOfOption(option) ?? {};
  expect(text).toBe(
    'Upload: latest 12.35\u00a0Mbps, highest 12.35\u00a0Mbps. Download: latest 7\u00a0Mbps, highest 40.5\u00a0Mbps. Limit: 50\u00a0Mbps.',
  );
  expect(moments?.slice(1)).toEqual([
    '09:00, Upload: 12.35\u00a0Mbps, Limit: 50\u00a0Mbps',
    '10:00, Download: 7\u00a0Mbps, Limit: 50\u00a0Mbps',
  ]);
  expect(speechOf([{ name: '', values: [] }], [])).toEqual({ text: '', moments: [] });
  expect(speechOfOption({ series: [{ type: 'pie' }] })).toBeUndefined();
});
