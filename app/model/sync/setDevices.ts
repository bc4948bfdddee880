import { getSkillsByProductTypeCountInfos } from '#/model/skills/skills';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { ProductTypeCount } from '#/model/topology/TopoLayer';
import {
  addDevTypeDetailToProductTypeCountList,
  countProductTypeNum,
  type DevTypeDetail,
} from '#/model/topology/typeCounts';

/** Writes into the record what follows from the cloud's summary of the network's devices. */
export const setDevices = (record: NetworkRecord, details: DevTypeDetail[] | undefined): void => {
  const productTypeCountList: ProductTypeCount[] = [];
  addDevTypeDetailToProductTypeCountList(productTypeCountList, details);
  Object.assign(record, countProductTypeNum(productTypeCountList), {
    productTypeCountList,
    isBridgeProject:
      productTypeCountList.length > 0 && productTypeCountList.every(({ productType }) => productType === 'PYK'),
    skills: getSkillsByProductTypeCountInfos(productTypeCountList),
  });
};
