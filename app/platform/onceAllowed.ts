import { AppState, Platform } from 'react-native';
import { comeBack } from './comeBack';

const PROMPT_DELAY_MS = 500;

/** A device has answered, so nobody is asked any more. */
let isAllowed = false;

/**
 * An iPhone asks its user whether the application may reach the devices in the room as soon as it does so, and refuses what it
 * sends meanwhile. That is sent again once he has answered: `isAgain`.
 */
export const onceAllowed = async <T>(speak: (isAgain: boolean) => Promise<T>): Promise<T> => {
  const send = async (isAgain = false) => {
    const reply = await speak(isAgain);
    isAllowed = true;
    return reply;
  };
  try {
    return await send();
  } catch (error) {
    if (isAllowed || Platform.OS !== 'ios') throw error;
    await new Promise((resolve) => setTimeout(resolve, PROMPT_DELAY_MS));
    if (AppState.currentState !== 'inactive') throw error;
    await comeBack();
    return send(true);
  }
};
