import { useState } from 'react';
import { toast } from '#/core/helpers/toast';
import type { Weekday } from '#/core/helpers/weekday';
import { isOnlineNow } from '#/model/devices/isOnlineNow';
import { askDevicePassword } from '#/model/onSite/askDevicePassword';
import { DeviceRow } from '../device/DeviceRow';
import { AddressFields } from '../form/AddressFields';
import { TimeField } from '../form/TimeField';
import { WeekdayPicker } from '../form/WeekdayPicker';
import { Switch } from '../kit/Switch';
import { MultiSelectList } from '../screen/MultiSelectList';
import { Row } from '../screen/Row';
import { Rows } from '../screen/Rows';
import { RunProgress } from '../screen/RunProgress';
import { StatusBadge } from '../screen/StatusBadge';
import { DemoScreen, Sample } from './Sample';
import { SwitchSamples } from './SwitchSamples';
import { words } from './words';

const sampleDevice = (aliasName: string, productClass: string, fields: object = {}) => ({
  serialNumber: `QK${productClass}${aliasName.length}`,
  commonType: 'AP',
  aliasName,
  productClass,
  onlineStatus: 'ON',
  ...fields,
});

const sampleDevices = () => [
  sampleDevice(words('Lobby', '大堂'), 'KIV60'),
  sampleDevice(words('Conference room on the second floor, west wing', '二楼西侧大会议室（靠近消防通道）'), 'KIV24', {
    onlineStatus: 'OFF',
  }),
  sampleDevice(words('Terrace', '露台'), 'HUX50'),
];

/** Rows of devices: with notes, with a switch, and with badges. */
function Devices() {
  const [isOn, setOn] = useState(true);
  const [lobby, conferenceRoom, terrace] = sampleDevices();
  return (
    <Rows title={words('Devices', '设备')}>
      {lobby ? <DeviceRow device={lobby} notes={['KIV60', 'SN: QKKIV00000018']} onPress={() => {}} /> : null}
      {conferenceRoom ? (
        <DeviceRow
          device={conferenceRoom}
          notes={[words('Loop prevention needs newer firmware.', '防环功能需要升级固件。')]}
          control={<Switch value={isOn} onChange={setOn} />}
        />
      ) : null}
      {terrace ? (
        <DeviceRow
          device={terrace}
          badge={<StatusBadge text={words('This phone', '本机连接')} />}
          notes={['192.168.10.34']}
          right={<StatusBadge text="44" tone="warning" />}
        />
      ) : null}
    </Rows>
  );
}

function DeviceChoice() {
  const [chosenIds, setChosenIds] = useState<(string | number)[]>([]);
  return (
    <MultiSelectList
      items={sampleDevices()}
      idOf={({ serialNumber }) => serialNumber}
      marked={chosenIds}
      onChange={setChosenIds}
      mayMark={isOnlineNow}
      onRefuse={() => toast.showCenterTips(words('It is offline.', '设备离线。'), 2000)}
    >
      {(device, checkbox) => <DeviceRow device={device} notes={[device.productClass]} {...checkbox} />}
    </MultiSelectList>
  );
}

/** Weekdays and times, as a schedule asks for them. */
function Schedule() {
  const [days, setDays] = useState<Weekday[]>(['mon', 'wed']);
  const [singleDay, setSingleDay] = useState<Weekday[]>(['sun']);
  const [times, setTimes] = useState({ from: '20:30', to: '07:00' });
  const isNextDay = times.from > times.to;
  return (
    <>
      <Sample title={words('Several days', '多选日期')}>
        <WeekdayPicker value={days} onChange={setDays} />
      </Sample>
      <Sample title={words('One day', '单选日期')}>
        <WeekdayPicker single value={singleDay} onChange={setSingleDay} />
      </Sample>
      <Rows>
        <TimeField
          label={words('From', '开始时间')}
          value={times.from}
          onChange={(from) => setTimes({ ...times, from })}
        />
        <TimeField
          label={words('To', '结束时间')}
          isNextDay={isNextDay}
          value={times.to}
          onChange={(to) => setTimes({ ...times, to })}
        />
      </Rows>
    </>
  );
}

function Addresses() {
  const [address, setAddress] = useState({
    ip: '192.168.10.34',
    mask: '255.255.254.0',
    gateway: '192.168.20.1',
    dns: '',
  });
  return (
    <Sample title={words('Addresses', '地址')}>
      <AddressFields value={address} onChange={(changes) => setAddress({ ...address, ...changes })} />
    </Sample>
  );
}

/** Shows the components that pages of several areas share, such as the fields for IP addresses. */
export default function AreaDemo() {
  const [answer, setAnswer] = useState('');
  const askPassword = async () => {
    const password = await askDevicePassword(words('Password of the switch', '交换机管理密码'));
    setAnswer(password === undefined ? words('called off', '已取消') : '•'.repeat(password.length));
  };
  return (
    <DemoScreen title={words('Parts of pages', '页面组件')}>
      <Devices />
      <DeviceChoice />
      <Schedule />
      <Addresses />
      <Rows>
        <Row title={words('Ask for a device password', '询问设备密码')} value={answer} onPress={askPassword} />
      </Rows>
      <RunProgress
        percent={62}
        title={words('Choosing the best channels', '正在选择最佳信道')}
        note={words('Step 2 of 2 · Estimated time: 3 minutes', '第 2 步，共 2 步 · 预计还需 3 分钟')}
      >
        <Row
          icon="wifi"
          title={words('Clients may lose the Wi-Fi briefly', '终端可能短暂断开 Wi-Fi')}
          note={words('They reconnect within seconds.', '数秒内会自动重连。')}
        />
      </RunProgress>
      <SwitchSamples />
    </DemoScreen>
  );
}
