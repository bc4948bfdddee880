import { phoneStorage } from '#/core/storage/phoneStorage';
import { openVault } from '#/core/storage/secrets';
import { createNetworkStore } from './createNetworkStore';

/** Every network that the phone knows. */
export const networkStore = createNetworkStore(phoneStorage, openVault);
