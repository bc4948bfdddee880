import { hasSessionEnded } from '#/services/device/DeviceError';

/**
 * Does work with a session that may have expired. Devices report that as a failure or in their answer: `isOver` covers
 * both. `end` returns the answer or throws the failure.
 */
export const tryWith = async <T>(work: () => Promise<T>): Promise<{ isOver: boolean; end: () => T }> => {
  try {
    const reply = await work();
    return { isOver: hasSessionEnded(reply), end: () => reply };
  } catch (error) {
    const end = () => {
      throw error;
    };
    return { isOver: hasSessionEnded(error), end };
  }
};
