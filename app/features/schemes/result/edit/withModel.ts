import type { SchemeDeviceRow, SimilarModel } from '../../making/schemeRecords';
import { WITHHELD } from '../quoteRows';

export const modelOf = ({ model, shotDesc, descurl, marketPrice }: SchemeDeviceRow): SimilarModel => ({
  model,
  shotDesc,
  descurl,
  marketPrice: Number(marketPrice),
});

/** Returns the models to choose from, including the row's own. */
export const modelsFor = (row: SchemeDeviceRow): SimilarModel[] => {
  const similar = row.similarList ?? [];
  return similar.some(({ model }) => model === row.model) ? similar : [modelOf(row), ...similar];
};

/**
 * Returns the row with another model. The former one can be chosen again. Its cost price doesn't apply to the new one.
 */
export const withModel = (row: SchemeDeviceRow, chosenModel: SimilarModel): SchemeDeviceRow =>
  chosenModel.model === row.model
    ? row
    : { ...row, ...chosenModel, channelPrice: WITHHELD, similarList: modelsFor(row) };
