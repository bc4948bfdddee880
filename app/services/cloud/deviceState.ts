import { I18n } from '#/core/text/I18n';
import { quotedJson, webcliSendCommand } from '#/services/cloud/commandRelay';
import type { ModuleFields } from '#/services/device/deviceCommand';

// Calls that the cloud has no service for. They run as command lines on the device.

type DeviceAnswer<T> = { code: number; msg?: string; data?: T };

const NO_ANSWER = 1001;

/** Runs a command. `rsp` is the device's document or text, if any. Returns undefined if the command didn't finish. */
const runCommand = async (sn: string, command: string): Promise<{ rsp: unknown } | undefined> => {
  const echoes = await webcliSendCommand([sn], [command], 15000);
  const [echo] = Array.isArray(echoes) ? echoes : [];
  return echo?.status === 'FINISH' ? { rsp: echo.cliResponseList?.[0]?.rsp } : undefined;
};

const read = async <T>(sn: string, command: string, failure: string): Promise<DeviceAnswer<T>> => {
  const rsp = (await runCommand(sn, command))?.rsp;
  if (rsp && typeof rsp === 'object') return { code: 0, data: rsp as T };
  return { code: NO_ANSWER, msg: I18n.t(failure) };
};

/** How a repeater is connected to the Wi-Fi that it repeats. */
export const cloudGetRepeaterStatus = (sn: string) =>
  read<{ repeater?: { radio?: unknown } }>(sn, 'dev_sta get --module repeater_status', 'utils.getRepeaterFail');

export const cloudGetZoMesh = (sn: string) =>
  read<{ rlink_enable: 'true' | 'false' }>(sn, 'dev_config get --module "mesh"', 'utils.getMeshFail');

export const cloudSetZoMesh = async (sn: string, isOn: boolean): Promise<DeviceAnswer<never>> => {
  const answer = await runCommand(
    sn,
    `dev_config set --module "mesh" ${quotedJson({ rlink_enable: `${isOn}` } satisfies ModuleFields)}`,
  );
  const isRefused = Number((answer?.rsp as { code?: unknown } | null | undefined)?.code ?? 0) !== 0;
  return answer && !isRefused ? { code: 0, msg: '' } : { code: NO_ANSWER, msg: I18n.t('utils.setMeshFail') };
};
