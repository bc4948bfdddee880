export { checkUpdate, type RecommendUpgradeDevice, type UpgradeCheckResult } from './cloud/cloudUpgradeApi';
export { deviceUpgradeProcess } from './cloud/deviceUpgradeProcess';
export { useInstallation } from './cloud/useInstallation';
export { downloadFirmware, findUpgrade } from './local/firmwareCatalogue';
export { type FirmwareUpgradeNeed, isNeedUpgrade, isOlder, newestOf } from './local/firmwareNeed';
export { followLocalUpgrade, openLocalUpgrade } from './local/openLocalUpgrade';
export { doDevicePykUpGrade, doDeviceUpGrade } from './local/uploadFirmware';
export { useLocalUpgrade } from './local/useLocalUpgrade';
export { versionLabel } from './versionLabel';
