export { useEventRights } from './events/rights';
