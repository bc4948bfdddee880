export { checkUpdate, type RecommendUpgradeDevice, type UpgradeCheckResult } from './cloud/cloudUpgradeApi';
export { deviceUpgradeProcess } from './cloud/deviceUpgradeProcess';
export { type FirmwareUpgradeNeed, isNeedUpgrade } from './local/firmwareNeed';
export { openLocalUpgrade } from './local/openLocalUpgrade';
