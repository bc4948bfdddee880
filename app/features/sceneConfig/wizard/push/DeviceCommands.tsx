import { DeviceRow } from '#/components/device/DeviceRow';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { StatusBadge } from '#/components/screen/StatusBadge';
import type { Tone } from '#/components/theme';
import { I18n } from '#/core/text/I18n';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import type { DeviceLog } from '#/services/cloud/sceneConfig';
import { deviceTitle } from '../../editors/ports/PortCard';

const states: Record<DeviceLog['status'], [text: string, tone: Tone]> = {
  SUCCESS: ['execSuccess', 'success'],
  RUNNING: ['running', 'primary'],
  QUEUE: ['waitExec', 'neutral'],
  FAIL: ['execFail', 'danger'],
  OFFLINE: ['deviceOffLine', 'warning'],
  NEVER_ONLINE: ['neverOnline', 'warning'],
  ABORT: ['abort', 'warning'],
  NO_NEED: ['noNeed', 'neutral'],
};

const State = ({ status }: Pick<DeviceLog, 'status'>) => {
  const [text, tone] = states[status] ?? [];
  return <StatusBadge text={text ? I18n.t(`pageSceneSetResult.${text}`) : status} tone={tone} />;
};

const kinds: Record<string, string> = { GATEWAY: 'gateway', SWITCH: 'switch' };

const kindOf = ({ commonType = '' }: DeviceRecord) =>
  kinds[commonType] ? I18n.t(`pageSceneSetResult.${kinds[commonType]}`) : commonType;

type Props = {
  device: DeviceRecord;
  commands: DeviceLog[];
  /** It is unknown yet whether there will be commands. */
  isAsking: boolean;
  onOpen: (command: DeviceLog) => void;
};

/**
 * Shows a device, and below it the commands by which the cloud configures it, each with its state. A press on a command
 * opens its details.
 */
export function DeviceCommands({ device, commands, isAsking, onOpen }: Props) {
  const { productClass, aliasName, serialNumber } = device;
  return (
    <Rows>
      <DeviceRow
        device={{ productClass }}
        name={deviceTitle({ productClass, aliasName, serialNumber }) || serialNumber}
        notes={[
          `${kindOf(device)} SN:${serialNumber}`.trim(),
          commands.length ? null : I18n.t(`pageSceneSetResult.${isAsking ? 'getExecItem' : 'noExecItem'}`),
        ]}
      />
      {commands.map((command) => {
        const { id, execTypeName = '', confOverview = '', status } = command;
        // Its parts are separated by semicolons. The second one says what is set.
        const text = confOverview.split(';')[1] || confOverview;
        return (
          <Row
            key={id}
            title={execTypeName}
            note={text === execTypeName ? undefined : text}
            right={<State status={status} />}
            onPress={() => onOpen(command)}
            arrow={false}
          />
        );
      })}
    </Rows>
  );
}
