import type { SwitchScreenParams } from '#/components/switch/switchPage';

/** The switch that a tool works on. */
export type SwitchInUse = Pick<
  SwitchScreenParams,
  'network' | 'item' | 'fromNimbo' | 'isLoq' | 'isFep' | 'productType'
>;

/** Returns the switch's data for usage reports. */
export const contextOf = ({ network, item, fromNimbo, isLoq, isFep, productType }: SwitchInUse) => ({
  network,
  item,
  fromNimbo,
  isLoq,
  isFep,
  productType,
});
