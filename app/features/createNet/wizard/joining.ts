import { getCreateNetUuid } from '#/core/telemetry/creationRun';
import { collectPTechData } from '#/core/telemetry/perf';
import { platformName } from '#/platform/phone';
import { getConnection } from '#/platform/reachability';

/** Reports the result of joining the new device's Wi-Fi. */
export const record = (wifiName: string, code: 0 | -1, msg = '', eventName = 'CREATE_CONNECT_WIFI') =>
  collectPTechData({ uuid: getCreateNetUuid(), eventName, code, msg }, { wifiName });

export const isMetered = async () =>
  platformName === 'android' && (await getConnection().catch(() => undefined))?.isConnectionExpensive === true;

const MAX_TRIES = 3;

/** iPhones leave a Wi-Fi without Internet by themselves. After some tries, the user needs more help. */
export const isStuck = (triesWithoutWifi: number) => platformName === 'ios' && triesWithoutWifi >= MAX_TRIES;
