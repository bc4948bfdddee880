import type { SchemeDeviceRow, SchemeResult } from './schemeRecords';

/** Returns the selected rows of a quote: the cloud's, then the user's own. */
export const selectedRows = ({ devices, selfdefine_devices }: Partial<SchemeResult>): SchemeDeviceRow[] =>
  [...(devices ?? []), ...(selfdefine_devices ?? [])].filter(({ selected }) => selected);

/** Adds up the prices of all devices. Ignores prices that are withheld or no numbers. */
const sumOf = (rows: SchemeDeviceRow[], price: 'marketPrice' | 'channelPrice') =>
  rows.reduce((total, row) => {
    const unitPrice = Number(row[price]);
    return unitPrice > 0 ? total + unitPrice * (row.num || 0) : total;
  }, 0);

/** Returns the number of devices in a quote, their price, what they cost the installer, and his profit. */
export const schemeTotals = (rows: SchemeDeviceRow[]) => {
  const devicePrice = sumOf(rows, 'marketPrice');
  const channelPrice = sumOf(rows, 'channelPrice');
  return {
    deviceNum: rows.reduce((total, { num }) => total + (num || 0), 0),
    devicePrice,
    channelPrice,
    getPrice: devicePrice - channelPrice,
  };
};
