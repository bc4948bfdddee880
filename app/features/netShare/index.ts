export { makeShareCode } from './useInvitation';
