import { getSkillsByProductTypeCountInfos } from '#/model/skills/skills';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { ProductTypeCount } from '#/model/topology/TopoLayer';
import {
  addDevTypeDetailToProductTypeCountList,
  countProductTypeNum,
  type DevTypeDetail,
} from '#/model/topology/typeCounts';

/** What follows from the cloud's summary of a network's devices. */
export const devicesOf = (details: DevTypeDetail[] | undefined): Partial<NetworkRecord> => {
  const productTypeCountList: ProductTypeCount[] = [];
  addDevTypeDetailToProductTypeCountList(productTypeCountList, details);
  return {
    ...countProductTypeNum(productTypeCountList),
    productTypeCountList,
    isBridgeProject:
      productTypeCountList.length > 0 && productTypeCountList.every(({ productType }) => productType === 'PYK'),
    skills: getSkillsByProductTypeCountInfos(productTypeCountList),
  };
};
