import type { Routes } from '#/core/navigation';
import { useKeptState } from '#/core/useKeptState';

/**
 * Like `useState`, for what the user enters about the router that was found. It is still there when he goes back and
 * comes again, even if the router is searched for anew, until he leaves the setup.
 */
export const useRouterEntry = <Value>(
  { setup, networkData }: Pick<Routes['ConfigPppoeNetWork'], 'setup' | 'networkData'>,
  name: string,
  getFirst: () => Value,
) => useKeptState(setup ?? networkData, `${networkData.masterList?.[0]?.serialNumber} ${name}`, getFirst);
