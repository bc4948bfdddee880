import { Canceled } from '#/core/changes/Canceled';
import { useWhenInFront } from '#/core/inFront';
import { back } from '#/core/navigation';

/** Closes the screen if the user gives no password for a switch. If he opens it again, it asks again. */
export const useLeaveWhenCanceled = (query: { error: unknown; isFetching: boolean }, route: { key: string }) =>
  useWhenInFront(!query.isFetching && query.error instanceof Canceled, () => back(route));
