import { useRef } from 'react';
import { Canceled } from '#/core/changes/Canceled';

/**
 * Returns a function that passes on the answer to a request about `text`, which the user has typed. If he has corrected
 * it meanwhile, throws `Canceled`: an error would appear under the corrected text.
 */
export const useUnlessCorrected = (text: string) => {
  const latest = useRef(text);
  latest.current = text;
  return <T>(request: Promise<T>): Promise<T> =>
    request.finally(() => {
      if (latest.current !== text) throw new Canceled();
    });
};
