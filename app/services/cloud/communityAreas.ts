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

const buildingOf = ({ area_name, list }: Area<GuardGroup>, floorNames?: string[] | null): CommunityBuilding => {
  const groups = list ?? [];
  const doors = groupOf(groups, 'doorMachine');
  const controllers = groupOf(groups, 'controler');
  const flats = [...(groupOf(groups, 'innerMachine')?.list ?? [])].sort((a, b) => byNumber(a.area_name, b.area_name));
  const machines = doors?.list ?? [];
  const names = Array.isArray(floorNames) ? [...floorNames].sort((a, b) => byNumber(b, a)) : [];
  const controllerRow: CommunityRow = { controler: 'controler', data: controllers?.list ?? [] };

  const floorsOf = (floors: Area<CommunityDevice>[]): CommunityRow[] =>
    names.map((floor) => {
      const existingDevices = floors.find((otherFloor) => otherFloor.area_name === floor)?.list;
      return { floor, data: existingDevices?.length ? existingDevices : [{}] };
    });
  const unitOf = (unit: string, floors: Area<CommunityDevice>[], index: number): CommunityUnit => {
    const atDoor = machines.find((machine) => machine.area_name === unit);
    return {
      unit,
      data: [
        ...floorsOf(floors),
        ...(atDoor ? [{ doorMachine: 'doorMachine' as const, data: atDoor.list ?? [] }] : []),
        ...(index === 0 && controllerRow.data.length ? [controllerRow] : []),
      ],
    };
  };
  const units = flats.length
    ? flats.map((flat, index) => unitOf(flat.area_name, flat.list ?? [], index))
    : machines.map((machine, index) => unitOf(machine.area_name, [], index));
  return {
    area: area_name,
    doorMachineName: doors?.area_name,
    controlerName: controllers?.area_name,
    maxFloor: units.length ? names.length : 0,
    data: units.length ? units : [{ data: [controllerRow] }],
  };
};

export const getSmartCommunityBuildingInfo = async (network: CloudNetwork): Promise<Areas<CommunityBuilding>> => {
  const { success, code, msg, classifyDataNew, buildingInfo } = await getSmartCommunityBuildingGuard(network);
  const areaIndexList = (success ? (classifyDataNew ?? []) : [])
    .map((one) => buildingOf(one, buildingInfo?.find(({ build }) => build === one.area_name)?.floors))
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
