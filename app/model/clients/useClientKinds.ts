import { useRead } from '#/core/useRead';
import { atCloud } from '#/model/cloud/atCloud';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { getTypesNum } from '#/services/switch/cloud/ports';

/** The kinds that a client, or a device on a port, can have. */
export const useClientKinds = (network: NetworkRecord) => useRead(['clientKinds'], () => atCloud(network, getTypesNum));
