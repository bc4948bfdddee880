import type { CloudNetwork, CloudResult } from './cloudCall';
import {
  type Area,
  type CommunityDevice,
  type GuardGroup,
  getSmartCommunityBuildingGuard,
  getSmartCommunityGate,
  getSmartCommunityMonitor,
} from './smartCommunity';

// The devices of a residential area by where they are, as screens draw them.

/** One row of a unit: a floor with its flats, the machines at its door, or the building's controllers. */
export type CommunityRow = {
  floor?: string;
  doorMachine?: 'doorMachine';
  controler?: 'controler';
  /** An empty floor holds one device without an id. */
  data: CommunityDevice[];
};

/** A staircase. It has no name if the building has no staircases. */
export type CommunityUnit = { unit?: string; data: CommunityRow[] };

export type CommunityBuilding = {
  area: string;
  doorMachineName?: string;
  controlerName?: string;
  /** How many floors each unit shows. */
  maxFloor: number;
  data: CommunityUnit[];
};

export type CommunityMonitorArea = {
  area: string;
  classifyData: { area: string; data: CommunityDevice[] }[];
  unClassifyData: CommunityDevice[];
};

export type CommunityGateArea = { area: string; data: CommunityDevice[] };

type Areas<T> = CloudResult<{ areaIndexList: T[] }>;

const UNCLASSIFIED = 'unClassify';

/** Sorts by the number at the start of a name. Names without a number keep their places. */
const byNumber = (a: string, b: string) => Number.parseInt(a, 10) - Number.parseInt(b, 10) || 0;

const groupOf = <Type extends GuardGroup['area_type']>(groups: GuardGroup[], type: Type) =>
  groups.find((group): group is Extract<GuardGroup, { area_type: Type }> => group.area_type === type);

/** Returns a row for each floor, with the devices in its flats. */
const floorRows = (floorNames: string[], floors: Area<CommunityDevice>[]): CommunityRow[] =>
  floorNames.map((floor) => {
    const devices = floors.find(({ area_name }) => area_name === floor)?.list;
    return { floor, data: devices?.length ? devices : [{}] };
  });

/**
 * Converts a building of a housing estate, with its door intercoms, to the rows that the page shows. Each unit has its
 * floors from the top down, and below them the intercoms at its door. `floorNames`: all floors of the building.
 */
const buildingOf = ({ area_name, list }: Area<GuardGroup>, floorNames?: string[] | null): CommunityBuilding => {
  const groups = list ?? [];
  const doorGroup = groupOf(groups, 'doorMachine');
  const controllerGroup = groupOf(groups, 'controler');
  const unitsWithFlats = [...(groupOf(groups, 'innerMachine')?.list ?? [])].sort((a, b) =>
    byNumber(a.area_name, b.area_name),
  );
  const unitsWithDoors = doorGroup?.list ?? [];
  const floorsFromTop = Array.isArray(floorNames) ? [...floorNames].sort((a, b) => byNumber(b, a)) : [];

  // A unit without flats is shown only if no unit of the building has any.
  const unitsToShow: Area<unknown>[] = unitsWithFlats.length ? unitsWithFlats : unitsWithDoors;
  const units = unitsToShow.map(({ area_name: unit }): CommunityUnit => {
    const floors = unitsWithFlats.find((otherUnit) => otherUnit.area_name === unit)?.list ?? [];
    const rows = floorRows(floorsFromTop, floors);
    const door = unitsWithDoors.find((otherUnit) => otherUnit.area_name === unit);
    if (door) rows.push({ doorMachine: 'doorMachine', data: door.list ?? [] });
    return { unit, data: rows };
  });
  // The controllers serve the whole building, and stand in its first unit.
  const controllerRow: CommunityRow = { controler: 'controler', data: controllerGroup?.list ?? [] };
  if (controllerRow.data.length) units[0]?.data.push(controllerRow);
  return {
    area: area_name,
    doorMachineName: doorGroup?.area_name,
    controlerName: controllerGroup?.area_name,
    maxFloor: units.length ? floorsFromTop.length : 0,
    data: units.length ? units : [{ data: [controllerRow] }],
  };
};

export const getSmartCommunityBuildingInfo = async (network: CloudNetwork): Promise<Areas<CommunityBuilding>> => {
  const { success, code, msg, classifyDataNew, buildingInfo } = await getSmartCommunityBuildingGuard(network);
  const areaIndexList = (success ? (classifyDataNew ?? []) : [])
    .map((building) => buildingOf(building, buildingInfo?.find(({ build }) => build === building.area_name)?.floors))
    .sort((a, b) => byNumber(a.area, b.area));
  return { success, code, msg, areaIndexList };
};

export const getSmartCommunityMonitorInfo = async (network: CloudNetwork): Promise<Areas<CommunityMonitorArea>> => {
  const { success, code, msg, classifyDataNew } = await getSmartCommunityMonitor(network);
  const areaIndexList = (success ? (classifyDataNew ?? []) : []).map(({ area_name, list }) => {
    const parts = (list ?? []).map((part) => ({ area: part.area_name, data: part.list ?? [] }));
    return {
      area: area_name,
      classifyData: parts.filter(({ area }) => area !== UNCLASSIFIED),
      unClassifyData: parts.find(({ area }) => area === UNCLASSIFIED)?.data ?? [],
    };
  });
  return { success, code, msg, areaIndexList };
};

export const getSmartCommunityGateInfo = async (network: CloudNetwork): Promise<Areas<CommunityGateArea>> => {
  const { success, code, msg, classifyDataNew } = await getSmartCommunityGate(network);
  const areaIndexList = (success ? (classifyDataNew ?? []) : []).map(({ area_name, list }) => ({
    area: area_name,
    data: list ?? [],
  }));
  return { success, code, msg, areaIndexList };
};
