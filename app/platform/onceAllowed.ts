import { AppState, Platform } from 'react-native';
import { comeBack } from './comeBack';

const PROMPT_DELAY_MS = 500;

/** A device has answered, so the user has allowed it. */
let isAllowed = false;

/**
 * Sends a request to a device on site. The first time, an iPhone refuses it and asks the user whether the application
 * may reach local devices. Once he has answered, the request is sent again, with `isAgain`.
 */
export const onceAllowed = async <T>(request: (isAgain: boolean) => Promise<T>): Promise<T> => {
  const send = async (isAgain = false) => {
    const reply = await request(isAgain);
    isAllowed = true;
    return reply;
  };
  try {
    return await send();
  } catch (error) {
    if (isAllowed || Platform.OS !== 'ios') throw error;
    await new Promise((resolve) => setTimeout(resolve, PROMPT_DELAY_MS));
    // While the iPhone asks the user, the application is inactive.
    if (AppState.currentState !== 'inactive') throw error;
    await comeBack();
    return send(true);
  }
};
