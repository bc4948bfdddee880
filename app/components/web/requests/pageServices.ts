import type { NetworkRecord } from '#/model/store/NetworkRecord';

type Reply = { success?: boolean; msg?: string; data?: { id?: number | string; materialUrl?: string } | null };

type MaterialInfo = {
  materialNote: string;
  materialTag: string;
  materialTitle: string;
  materialType: string;
  mediaType: 'Picture';
};

/** What pages ask for and an area of the application does. */
type PageServices = {
  /** Opens the firmware upgrade of a network. */
  deviceUpgradeProcess: (navigation: unknown, network: NetworkRecord, fromNimbo: boolean) => Promise<void>;
  /** The pictures that the cloud keeps for posters: looked up by tag and type, added, and replaced by id. */
  getScanSource: (materialTag: string, materialType: string) => Promise<Reply | undefined>;
  uploadQrImg: (info: MaterialInfo, picturePath: string) => Promise<Reply | undefined>;
  updateSource: (materialId: number | string, picturePath: string) => Promise<Reply | undefined>;
};

const services: Partial<PageServices> = {};

/** An area says here what it does for pages. */
export const registerPageServices = (given: Partial<PageServices>) => void Object.assign(services, given);

/** Undefined while no area has taken it over. */
export const pageService = <N extends keyof PageServices>(name: N): Partial<PageServices>[N] => services[name];
