import type { SchemeDeviceRow, SchemeResult } from './schemeRecords';

/** Returns the selected rows of a quote: the cloud's, then the user's own. */
export const selectedRows = ({ devices, selfdefine_devices }: Partial<SchemeResult>): SchemeDeviceRow[] =>
  [...(devices ?? []), ...(selfdefine_devices ?? [])].filter(({ selected }) => selected);

/** Ignores prices that are withheld or no numbers. */
const sum = (rows: SchemeDeviceRow[], price: 'marketPrice' | 'channelPrice') =>
  rows.reduce((total, row) => {
    const each = Number(row[price]);
    return each > 0 ? total + each * (row.num || 0) : total;
  }, 0);

export const schemeTotals = (rows: SchemeDeviceRow[]) => {
  const devicePrice = sum(rows, 'marketPrice');
  const channelPrice = sum(rows, 'channelPrice');
  return {
    deviceNum: rows.reduce((total, { num }) => total + (num || 0), 0),
    devicePrice,
    channelPrice,
    getPrice: devicePrice - channelPrice,
  };
};
