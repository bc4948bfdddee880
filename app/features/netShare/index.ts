export { endShare, type Partner, partnersKey, usePartners } from './managers';
export { Tiles } from './Tiles';
export { makeShareCode, messageOf } from './useInvitation';
