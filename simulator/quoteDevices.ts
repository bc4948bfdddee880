import type { Doc } from './world';

// Which devices the cloud recommends for a place, and what they cost in yuan.

type Kind = 'ap' | 'switch' | 'gateway';
type Model = {
  model: string;
  kind: Kind;
  price: number;
  /** Cost price; 0 if the sales staff has to be asked. */
  cost: number;
  /** The users of an access point or gateway, the ports of a switch. */
  size: number;
  text: string;
};

const makeModel = (kind: Kind, name: string, price: number, size: number, text: string, cost = price * 0.7): Model => ({
  model: name,
  kind,
  price,
  cost: Math.round(cost),
  size,
  text,
});

const wallPlate = makeModel('ap', 'HUX30', 329, 16, 'Wall plate with two sockets');
const ceiling = [
  makeModel('ap', 'KIV24', 369, 40, 'Ceiling, one band'),
  makeModel('ap', 'KIV40', 569, 80, 'Ceiling, both bands'),
  makeModel('ap', 'KIV60', 899, 120, 'Ceiling, both bands, for halls'),
];
const access = {
  100: [
    makeModel('switch', 'LQ5F-P', 239, 4, '4 ports with power'),
    makeModel('switch', 'LQ9F-P', 399, 8, '8 ports with power'),
  ],
  1000: [
    makeModel('switch', 'LQ10-P', 699, 8, '8 gigabit ports with power'),
    makeModel('switch', 'LQ18-P', 1299, 16, '16 gigabit ports with power'),
    makeModel('switch', 'LQ26-P', 1799, 24, '24 gigabit ports with power'),
  ],
  managed: [
    makeModel('switch', 'FEP108-P', 1099, 8, 'Managed, 8 ports with power'),
    makeModel('switch', 'FEP116-P', 1899, 16, 'Managed, 16 ports with power'),
    makeModel('switch', 'FEP124-P', 2499, 24, 'Managed, 24 ports with power'),
  ],
  10000: [
    makeModel('switch', 'FEP208-P', 2199, 8, 'Managed, 10G uplinks, 8 ports with power'),
    makeModel('switch', 'FEP224-P', 4299, 24, 'Managed, 10G uplinks, 24 ports with power'),
  ],
};
/** One for layer 2 and one for layer 3. */
const core = [
  makeModel('switch', 'FEP224', 2899, 24, 'Joins the other switches'),
  makeModel('switch', 'TAZ324', 8999, 24, 'Joins the other switches, layer 3', 0),
] as const;
const gateways = [
  makeModel('gateway', 'VU31', 499, 60, 'Up to 60 people'),
  makeModel('gateway', 'VU32', 799, 150, 'Up to 150 people'),
  makeModel('gateway', 'VU50-P', 1999, 300, 'Up to 300 people, manages access points'),
  makeModel('gateway', 'KOV200', 3999, 600, 'Up to 600 people, two lines'),
  makeModel('gateway', 'KOV400-P', 6999, 1200, 'Up to 1200 people, four lines'),
];
/** What one access point covers, in m². */
const COVERED_AREA = 150;
/** The fastest Internet line that a gateway can use, in Mbps. */
const MAX_LINE_RATE = 1000;
const allModels = [wallPlate, ...ceiling, ...Object.values(access).flat(), ...core, ...gateways];

/** Returns the prices of a model, or undefined if the cloud doesn't sell it. */
export const priceOf = (name: string): { marketPrice: number; channelPrice: number } | undefined => {
  const foundModel = allModels.find((otherModel) => otherModel.model === name);
  return foundModel && { marketPrice: foundModel.price, channelPrice: foundModel.cost };
};

const typeNames: Record<Kind, [string, string]> = {
  ap: ['Access point', 'AP'],
  switch: ['Switch', '交换机'],
  gateway: ['Gateway', '网关'],
};

/** Returns as few switches as possible for `ports`: the largest ones, and the smallest that has enough for the rest. */
const switchesFor = (ports: number, models: Model[]): [Model, number][] => {
  const largest = models.at(-1) as Model;
  const fullCount = Math.floor(ports / largest.size);
  const remainingPorts = ports - fullCount * largest.size;
  const lastSwitch = remainingPorts && models.find(({ size }) => size >= remainingPorts);
  const chosenSwitches: [Model, number][] = fullCount ? [[largest, fullCount]] : [];
  if (!lastSwitch) return chosenSwitches;
  return lastSwitch === largest ? [[largest, fullCount + 1]] : [...chosenSwitches, [lastSwitch, 1]];
};

/** Returns the access point that suits a kind of room. The more clients, the larger it is. */
const accessPointFor = ({
  number = 1,
  staNumber = 0,
  area = 0,
  isSupportWallAp,
  isDoubleFrequencyFirst,
}: Doc): Model => {
  const [oneBand, twoBands, forHalls] = ceiling as [Model, Model, Model];
  if (isSupportWallAp) return wallPlate;
  if (isDoubleFrequencyFirst !== 2 && !(area > 0)) return oneBand;
  return staNumber / number > 100 ? forHalls : twoBands;
};

/**
 * Chooses the devices for a place by its rooms, switches and Internet line. Returns a quote's rows, or none if there
 * are no rooms, or no gateway is large and fast enough.
 */
export const devicesFor = ({ aps, switchs = {}, gateways: line = {} }: Doc, isChinese: boolean): Doc[] => {
  const chosenDevices: { model: Model; num: number; room?: Doc }[] = [];
  let sockets = 0;
  let people = 0;
  for (const room of aps?.rooms ?? []) {
    const { name, number = 1, staNumber = 0, area = 0, reservePortNum = 0 } = room;
    const accessPoint = accessPointFor(room);
    const countPerRoom = Math.max(1, Math.ceil(staNumber / accessPoint.size), Math.ceil(area / COVERED_AREA));
    chosenDevices.push({ model: accessPoint, num: number * countPerRoom, room: { name, number } });
    // A wall plate has sockets of its own.
    sockets += number * countPerRoom + (room.isSupportWallAp ? 0 : number * reservePortNum);
    people += number * Math.max(1, staNumber);
  }
  const gateway = gateways.find(({ size }) => size >= Math.max(people, line.staNumber ?? 0));
  if (!chosenDevices.length || !gateway || line.bandWidth > MAX_LINE_RATE) return [];

  const rate = switchs.bandWidth ?? 1000;
  const switchFamily = switchs.hasNetworkManager && rate < 10000 ? 'managed' : (rate as 100 | 1000 | 10000);
  const accessSwitches = switchesFor(sockets, access[switchFamily] ?? access[1000]);
  const accessSwitchCount = accessSwitches.reduce((sum, [, num]) => sum + num, 0);
  const isLayer3 = switchs.layer === 3;
  if (accessSwitchCount > 1 || isLayer3) chosenDevices.push({ model: core[isLayer3 ? 1 : 0], num: 1 });
  chosenDevices.push(...accessSwitches.map(([switchModel, num]) => ({ model: switchModel, num })), {
    model: gateway,
    num: 1,
  });

  return chosenDevices.map(({ model: chosenModel, num, room }, index) => ({
    index: index + 1,
    type: typeNames[chosenModel.kind][isChinese ? 1 : 0],
    model: chosenModel.model,
    num,
    marketPrice: chosenModel.price,
    channelPrice: chosenModel.cost,
    selected: true,
    ...(room && { room }),
    shotDesc: chosenModel.text,
    descurl: '',
    similarList: allModels
      .filter(({ kind, model: name }) => kind === chosenModel.kind && name !== chosenModel.model)
      .map(({ model: name, text, price }) => ({ model: name, shotDesc: text, descurl: '', marketPrice: price })),
  }));
};
