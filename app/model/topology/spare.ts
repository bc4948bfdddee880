import type { Counts, ProductTypeCount } from './TopoLayer';
import { sumCounts } from './typeCounts';

// Nobody uses these today.

export const getProductTypeSummary = (
  productTypeCountList: ProductTypeCount[] | null | undefined,
  productTypes: string[],
): Counts => sumCounts((productTypeCountList ?? []).filter(({ productType }) => productTypes.includes(productType)));
