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
    // Bridges without Internet are never heard by the cloud: as long as it knows no device, the project stays what it was.
    ...(productTypeCountList.length && {
      isBridgeProject: productTypeCountList.every(({ productType }) => productType === 'PYK'),
    }),
    skills: getSkillsByProductTypeCountInfos(productTypeCountList),
  };
};
