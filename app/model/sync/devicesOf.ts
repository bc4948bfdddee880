import { getSkillsByProductTypeCountInfos } from '#/model/skills/skills';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { ProductTypeCount } from '#/model/topology/TopoLayer';
import {
  addDevTypeDetailToProductTypeCountList,
  countProductTypeNum,
  type DevTypeDetail,
} from '#/model/topology/typeCounts';

/** Returns the fields of a record that follow from the cloud's summary of the network's devices. */
export const devicesOf = (details: DevTypeDetail[] | undefined): Partial<NetworkRecord> => {
  const productTypeCountList: ProductTypeCount[] = [];
  addDevTypeDetailToProductTypeCountList(productTypeCountList, details);
  return {
    ...countProductTypeNum(productTypeCountList),
    productTypeCountList,
    // The cloud never hears bridges without Internet: as long as it knows no device, the project stays what it was.
    ...(productTypeCountList.length &&
      ({
        isBridgeProject: productTypeCountList.every(({ productType }) => productType === 'PYK'),
      } satisfies Partial<NetworkRecord>)),
    skills: getSkillsByProductTypeCountInfos(productTypeCountList),
  };
};
