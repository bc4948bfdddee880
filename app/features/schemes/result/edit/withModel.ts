import type { SchemeDeviceRow, SimilarModel } from '../../making/schemeRecords';
import { WITHHELD } from '../quoteRows';

export const modelOf = ({ model, shotDesc, descurl, marketPrice }: SchemeDeviceRow): SimilarModel => ({
  ...{ model, shotDesc, descurl },
  marketPrice: Number(marketPrice),
});

/** The models among which a row can be chosen, with the one that it has. */
export const modelsFor = (row: SchemeDeviceRow): SimilarModel[] => {
  const similar = row.similarList ?? [];
  return similar.some(({ model }) => model === row.model) ? similar : [modelOf(row), ...similar];
};

/** The row with another model. The one before it stays to be chosen, and its cost price is not the new one's. */
export const withModel = (row: SchemeDeviceRow, chosen: SimilarModel): SchemeDeviceRow =>
  chosen.model === row.model ? row : { ...row, ...chosen, channelPrice: WITHHELD, similarList: modelsFor(row) };
