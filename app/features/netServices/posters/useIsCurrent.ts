import { useIsInFront } from '#/core/inFront';

/**
 * Returns whether the Wi-Fis that were read are current: a poster might get an old password. A screen that comes back
 * reads them again, so they aren't until then.
 */
export const useIsCurrent = ({ isFetching, error }: { isFetching: boolean; error: unknown }): boolean =>
  useIsInFront() && !isFetching && !error;
