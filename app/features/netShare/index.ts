export { endShare, type Partner, partnersKey, usePartners } from './managers';
export { Tiles } from './Tiles';
export { invitationText, makeShareCode } from './useInvitation';
