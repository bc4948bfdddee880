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

const model = (kind: Kind, name: string, price: number, size: number, text: string, cost = price * 0.7): Model => ({
  ...{ model: name, kind, price, cost: Math.round(cost), size, text },
});

const wallPlate = model('ap', 'HUX30', 329, 16, 'Wall plate with two sockets');
const ceiling = [
  model('ap', 'KIV24', 369, 40, 'Ceiling, one band'),
  model('ap', 'KIV40', 569, 80, 'Ceiling, both bands'),
  model('ap', 'KIV60', 899, 120, 'Ceiling, both bands, for halls'),
];
const access = {
  100: [
    model('switch', 'LQ5F-P', 239, 4, '4 ports with power'),
    model('switch', 'LQ9F-P', 399, 8, '8 ports with power'),
  ],
  1000: [
    model('switch', 'LQ10-P', 699, 8, '8 gigabit ports with power'),
    model('switch', 'LQ18-P', 1299, 16, '16 gigabit ports with power'),
    model('switch', 'LQ26-P', 1799, 24, '24 gigabit ports with power'),
  ],
  managed: [
    model('switch', 'FEP108-P', 1099, 8, 'Managed, 8 ports with power'),
    model('switch', 'FEP116-P', 1899, 16, 'Managed, 16 ports with power'),
    model('switch', 'FEP124-P', 2499, 24, 'Managed, 24 ports with power'),
  ],
  10000: [
    model('switch', 'FEP208-P', 2199, 8, 'Managed, 10G uplinks, 8 ports with power'),
    model('switch', 'FEP224-P', 4299, 24, 'Managed, 10G uplinks, 24 ports with power'),
  ],
};
const core = [
  model('switch', 'FEP224', 2899, 24, 'Joins the other switches'),
  model('switch', 'TAZ324', 8999, 24, 'Joins the other switches, layer 3', 0),
] as const;
const gateways = [
  model('gateway', 'VU31', 499, 60, 'Up to 60 people'),
  model('gateway', 'VU32', 799, 150, 'Up to 150 people'),
  model('gateway', 'VU50-P', 1999, 300, 'Up to 300 people, manages access points'),
  model('gateway', 'KOV200', 3999, 600, 'Up to 600 people, two lines'),
  model('gateway', 'KOV400-P', 6999, 1200, 'Up to 1200 people, four lines'),
];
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
  const full = Math.floor(ports / largest.size);
  const rest = ports - full * largest.size;
  const last = rest && models.find(({ size }) => size >= rest);
  const chosen: [Model, number][] = full ? [[largest, full]] : [];
  if (!last) return chosen;
  return last === largest ? [[largest, full + 1]] : [...chosen, [last, 1]];
};

/** Returns the rows of a quote, or none if no gateway is large enough. */
export const devicesFor = ({ aps, switchs = {}, gateways: line = {} }: Doc, isChinese: boolean): Doc[] => {
  const chosen: { model: Model; num: number; room?: Doc }[] = [];
  let sockets = 0;
  let people = 0;
  for (const room of aps?.rooms ?? []) {
    const { name, number = 1, staNumber = 0, area = 0, reservePortNum = 0 } = room;
    const isBusy = room.isDoubleFrequencyFirst === 2 || area > 0;
    const fitting = ceiling[isBusy ? (staNumber / number > 100 ? 2 : 1) : 0] as Model;
    const point = room.isSupportWallAp ? wallPlate : fitting;
    const each = Math.max(1, Math.ceil(staNumber / point.size), Math.ceil(area / 150));
    chosen.push({ model: point, num: number * each, room: { name, number } });
    // A wall plate has sockets of its own.
    sockets += number * each + (room.isSupportWallAp ? 0 : number * reservePortNum);
    people += number * Math.max(1, staNumber);
  }
  const gateway = gateways.find(({ size }) => size >= Math.max(people, line.staNumber ?? 0));
  if (!chosen.length || !gateway || line.bandWidth > 1000) return [];

  const rate = switchs.bandWidth ?? 1000;
  const family = switchs.hasNetworkManager && rate < 10000 ? 'managed' : (rate as 100 | 1000 | 10000);
  const floors = switchesFor(sockets, access[family] ?? access[1000]);
  const floorCount = floors.reduce((sum, [, num]) => sum + num, 0);
  if (floorCount > 1 || switchs.layer === 3) chosen.push({ model: core[switchs.layer === 3 ? 1 : 0], num: 1 });
  chosen.push(...floors.map(([otherModel, num]) => ({ model: otherModel, num })), { model: gateway, num: 1 });

  return chosen.map(({ model: otherModel, num, room }, index) => ({
    index: index + 1,
    type: typeNames[otherModel.kind][isChinese ? 1 : 0],
    model: otherModel.model,
    num,
    marketPrice: otherModel.price,
    channelPrice: otherModel.cost,
    selected: true,
    ...(room && { room }),
    shotDesc: otherModel.text,
    descurl: '',
    similarList: allModels
      .filter(({ kind, model: other }) => kind === otherModel.kind && other !== otherModel.model)
      .map((other) => ({ model: other.model, shotDesc: other.text, descurl: '', marketPrice: other.price })),
  }));
};
