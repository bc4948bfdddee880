import { getMixProductTypeNum } from '#/model/catalog/deviceKinds';
import { getSkillsByProductTypeCountInfos } from '#/model/skills/skills';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { ProductTypeCount } from '#/model/topology/TopoLayer';
import {
  addDevTypeDetailToProductTypeCountList,
  countProductTypeNum,
  type DevTypeDetail,
} from '#/model/topology/typeCounts';

const summarise = (details: DevTypeDetail[]) => {
  const list: ProductTypeCount[] = [];
  addDevTypeDetailToProductTypeCountList(list, details);
  return {
    list,
    counts: countProductTypeNum(list),
    isBridgeProject: list.length > 0 && list.every(({ productType }) => productType === 'PYK'),
    skills: getSkillsByProductTypeCountInfos(list),
    families: getMixProductTypeNum(details),
  };
};

const MOST_SUMMARIES = 1000;
const summaries = new Map<string, ReturnType<typeof summarise>>();

/** Many small networks are made of the same devices: these are counted once. */
const summaryOf = (details: DevTypeDetail[]) => {
  const key = JSON.stringify(details);
  let summary = summaries.get(key);
  if (!summary) {
    summary = summarise(details);
    if (summaries.size >= MOST_SUMMARIES) summaries.clear();
    summaries.set(key, summary);
  }
  return summary;
};

/** Writes into the record what the cloud tells of the network's devices; their families too if it counts these. */
export const setDevices = (record: NetworkRecord, details: DevTypeDetail[] = [], withFamilies = true): void => {
  const { list, counts, isBridgeProject, skills, families } = summaryOf(details);
  Object.assign(record, counts);
  record.isBridgeProject = isBridgeProject;
  record.productTypeCountList = list.map((entry) => ({ ...entry }));
  record.skills = [...skills];
  if (withFamilies) record.mixSceneData = { ...families };
};
