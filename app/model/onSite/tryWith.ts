import { hasSessionEnded } from '#/services/device/DeviceError';

/**
 * Does work with a session that may have expired. Devices report that as a failure or in their answer: `isSessionOver`
 * covers both. `finish` returns the answer or throws the failure.
 */
export const tryWith = async <T>(work: () => Promise<T>): Promise<{ isSessionOver: boolean; finish: () => T }> => {
  try {
    const reply = await work();
    return { isSessionOver: hasSessionEnded(reply), finish: () => reply };
  } catch (error) {
    const finish = () => {
      throw error;
    };
    return { isSessionOver: hasSessionEnded(error), finish };
  }
};
