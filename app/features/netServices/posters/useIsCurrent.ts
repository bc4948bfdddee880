import { useIsInFront } from '#/core/inFront';

/**
 * Returns whether the Wi-Fis that were read are current. Otherwise a poster might get an old password. While another
 * screen covers this one, they may change, so they are read again when the user returns.
 */
export const useIsCurrent = ({ isFetching, error }: { isFetching: boolean; error: unknown }): boolean =>
  useIsInFront() && !isFetching && !error;
