import { LocalJsonStore } from '#/core/storage/LocalJsonStore';

/** The projects, groups and devices of the earlier wireless bridges, which only this phone knows. */
export const NetBridge = new LocalJsonStore('NetBridge');
