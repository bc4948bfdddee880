import type { SwitchScreenParams } from '#/components/switch/switchPage';

/** The switch that a tool works on. */
export type SwitchInUse = Pick<
  SwitchScreenParams,
  'network' | 'item' | 'fromNimbo' | 'isLoq' | 'isFep' | 'productType'
>;

/** What the analytics events of a tool name. */
export const contextOf = ({ network, item, fromNimbo, isLoq, isFep, productType }: SwitchInUse) => ({
  network,
  item,
  fromNimbo,
  isLoq,
  isFep,
  productType,
});
