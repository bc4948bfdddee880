import type { NetworkRecord } from '#/model/store/NetworkRecord';

type Reply = { success?: boolean; msg?: string; data?: { id?: number | string; materialUrl?: string } | null };

type MaterialInfo = {
  materialNote: string;
  materialTag: string;
  materialTitle: string;
  materialType: string;
  mediaType: 'Picture';
};

/** What areas of the application do for pages. */
type PageServices = {
  /** Opens the firmware upgrade of a network. */
  deviceUpgradeProcess: (navigation: unknown, network: NetworkRecord, fromNimbo: boolean) => Promise<void>;
  /** Finds a picture that the cloud keeps for posters. */
  getScanSource: (materialTag: string, materialType: string) => Promise<Reply | undefined>;
  /** Adds one. */
  uploadQrImg: (info: MaterialInfo, picturePath: string) => Promise<Reply | undefined>;
  /** Replaces one. */
  updateSource: (materialId: number | string, picturePath: string) => Promise<Reply | undefined>;
};

const services: Partial<PageServices> = {};

/** Registers what an area does for pages. */
export const registerPageServices = (offeredServices: Partial<PageServices>) =>
  void Object.assign(services, offeredServices);

/** Returns undefined if no area offers it. */
export const pageService = <N extends keyof PageServices>(name: N): Partial<PageServices>[N] => services[name];
