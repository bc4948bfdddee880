/*
 * Draws switches of three sizes, a disabled one and two switch rows. One boolean drives the three
 * sizes and the first row, so pressing one of them moves the others too. Their changes pass
 * through one function that applies the value first and asks afterwards.
 */
import { useState } from 'react';
import { Switch } from '../kit/Switch';
import { SwitchRow } from '../screen/SwitchRow';
import { List } from '../spare/List';
import { Modal } from '../spare/Modal';
import { DemoScreen } from './Sample';
import { words } from './words';

/**
 * `undefined` leaves the size to the default of `Switch`. As it can't serve as a key, the list
 * uses 'lg' in its place.
 */
const sizes = [undefined, 'md', 'sm'] as const;

/** Shows switches of all sizes. When the user switches one off, a question lets him switch it on again. */
export default function SwitchDemo() {
  const [isOn, setOn] = useState(true);
  const change = (value: boolean) => {
    // Applied before the question appears, so the switches already stand at off behind it. That is
    // why only Cancel has something to do.
    setOn(value);
    if (value) return;
    Modal.alert(words('Switch it off?', '确定关闭？'), words('Cancel switches it on again.', '取消则重新打开。'), [
      { text: words('Cancel', '取消'), onPress: () => setOn(true) },
      { text: words('Switch off', '关闭') },
    ]);
  };
  const state = isOn ? words('On', '已开启') : words('Off', '已关闭');
  return (
    <DemoScreen title={words('Switch', '开关')}>
      <List>
        {sizes.map((size) => (
          <List.Item
            key={size ?? 'lg'}
            extra={<Switch size={size} value={isOn} onChange={change} accessibilityLabel={state} />}
          >
            {state}
          </List.Item>
        ))}
        <List.Item extra={<Switch disabled accessibilityLabel={words('Disabled', '禁用')} />}>
          {words('Disabled', '禁用')}
        </List.Item>
      </List>
      <List>
        <SwitchRow
          title={words('Guest Wi-Fi', '访客 Wi-Fi')}
          note={words('Clients reach the Internet, not each other', '终端可上网，但互相隔离')}
          value={isOn}
          onChange={change}
        />
        <SwitchRow title={words('On its way to the device', '正在下发到设备')} value loading onChange={change} />
      </List>
    </DemoScreen>
  );
}
