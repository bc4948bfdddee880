import { openVault } from '#/core/storage/secrets';
import { storage } from '#/platform/storage';
import { setNetworkStore } from '#/services/device/deviceNetwork';
import { createNetworkStore } from './createNetworkStore';

/** Every network that the phone knows. */
export const networkStore = createNetworkStore(storage, openVault);

setNetworkStore(networkStore.updateNetwork);
