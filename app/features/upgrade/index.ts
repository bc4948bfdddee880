export { checkUpdate, type RecommendUpgradeDevice, type UpgradeCheckResult } from './cloud/cloudUpgradeApi';
export { deviceUpgradeProcess } from './cloud/deviceUpgradeProcess';
export { findUpgrade } from './local/firmwareCatalogue';
export { type FirmwareUpgradeNeed, isNeedUpgrade } from './local/firmwareNeed';
export { openLocalUpgrade } from './local/openLocalUpgrade';
