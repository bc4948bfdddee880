import type { StoreState } from '#/core/store/types';

/** Whether the cloud has turned a feature on for all users. */
export const isFeatureEnabled = ({ app }: StoreState, feature: string): boolean => {
  const list: { name?: string; value?: unknown }[] = app.homeData?.userControl?.list ?? [];
  return list.some(({ name, value }) => name === feature && !!value);
};
