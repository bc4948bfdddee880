import { DeviceRow } from '#/components/device/DeviceRow';
import { MultiSelectList } from '#/components/screen/MultiSelectList';
import { macText } from '#/core/helpers/mac';
import { toast } from '#/core/helpers/toast';
import { I18n } from '#/core/text/I18n';
import { labelled } from '#/core/text/phrases';
import { placeOfName } from '#/model/switch/portPlace';
import { type Candidate, type Choice, isSupported, obstacleOf, type UnmanagedSwitch } from './choice';

const words = (key: string, params?: object) => I18n.t(`pageSelectDev.${key}`, params);

const nameOf = ({ productClass = '', name }: UnmanagedSwitch) => {
  const model = productClass === 'UNKNOWN' ? I18n.t('RenderVirualDevList.foolSwDev') : productClass;
  return [...new Set([model, name || I18n.t('common.unnamedDevice')])].filter(Boolean).join('-');
};

type Props = {
  devices: Candidate[];
  unmanagedSwitches: UnmanagedSwitch[];
  choice: Choice;
  onChange: (choice: Choice) => void;
};

/**
 * Lists the devices that the user can choose for a wired network, and below them the unmanaged switches. Those that
 * can't be chosen say why.
 */
export const DeviceList = ({ devices, unmanagedSwitches, choice, onChange }: Props) => (
  <>
    <MultiSelectList
      items={devices}
      idOf={({ serialNumber }) => serialNumber}
      marked={choice.devices}
      onChange={(serials) => onChange({ ...choice, devices: serials.map(String) })}
      mayMark={isSupported}
      onRefuse={() => toast.showCenterTips(words('versionNotSupport'))}
    >
      {(device, mark) => (
        <DeviceRow
          device={device}
          name={[device.productClass, device.name || device.aliasName].filter(Boolean).join('-') || device.serialNumber}
          notes={[
            device.mac && labelled('MAC', macText(device.mac)),
            labelled('SN', device.serialNumber),
            isSupported(device) ? null : words('needUpdateVersion'),
          ]}
          {...mark}
        />
      )}
    </MultiSelectList>
    {unmanagedSwitches.length ? (
      <MultiSelectList
        items={unmanagedSwitches}
        idOf={({ nodeSn }) => nodeSn}
        marked={choice.unmanagedSwitches}
        onChange={(ids) => onChange({ ...choice, unmanagedSwitches: ids.map(String) })}
        mayMark={(node) => !obstacleOf(node, devices)}
        onRefuse={(node) => toast.showCenterTips(words(obstacleOf(node, devices) ?? 'cannotSelectVir'))}
      >
        {(node, mark) => (
          <DeviceRow
            device={{ productClass: node.swType }}
            name={nameOf(node)}
            notes={[
              node.mac && labelled('MAC', macText(node.mac)),
              node.ip && labelled('IP', node.ip),
              node.parentPort && words('hangsAt', { port: placeOfName(node.parentPort), device: node.parentSn }),
              obstacleOf(node, devices) && words(`${obstacleOf(node, devices)}`),
            ]}
            {...mark}
          />
        )}
      </MultiSelectList>
    ) : null}
  </>
);
