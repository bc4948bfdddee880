export { durationText as getConnectTime } from '#/core/helpers/format';
export { getFlowRate as getMbps } from '#/core/helpers/rates';
