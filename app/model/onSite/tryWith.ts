import { sessionEnded } from '#/services/device/DeviceError';

/**
 * Works with a session that may be over. Devices say so as a failure or in the record that they give: `isOver` tells of both,
 * and `end` gives or throws what came of it.
 */
export const tryWith = async <T>(work: () => Promise<T>): Promise<{ isOver: boolean; end: () => T }> => {
  try {
    const reply = await work();
    return { isOver: sessionEnded(reply), end: () => reply };
  } catch (error) {
    const end = () => {
      throw error;
    };
    return { isOver: sessionEnded(error), end };
  }
};
