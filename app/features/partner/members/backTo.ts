import { back, navigateByName } from '#/core/navigation';

/** The way back from a screen whose opener has said where it leads; without that it is the usual one. */
export const backTo = (route: { key: string }, routeName?: string): (() => void) | undefined =>
  routeName
    ? () => {
        if (!navigateByName(routeName)) back(route);
      }
    : undefined;
