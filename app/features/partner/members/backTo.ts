import { back, navigateByName } from '#/core/navigation';

/** Returns a function that goes back to `routeName`, or undefined, for the usual way back, if there is none. */
export const backTo = (route: { key: string }, routeName?: string): (() => void) | undefined =>
  routeName
    ? () => {
        if (!navigateByName(routeName)) back(route);
      }
    : undefined;
