/*
 * Draws radio buttons in three sections: single ones in several states, a group, and a list of
 * rows. The group and the rows are built from the same options and share one state value, so a
 * choice made in either section moves the mark in both. The single buttons take no part in that
 * state; the first one reports its new state in a toast.
 */
import { useState } from 'react';
import { Radio } from '../kit/Radio';
import { Row } from '../screen/Row';
import { Rows } from '../screen/Rows';
import { Toast } from '../spare/Toast';
import { DemoScreen, Sample } from './Sample';
import { words } from './words';

/** Shows radio buttons by themselves, as a group and as rows. */
export default function RadioDemo() {
  // Has to start as one of the values in `modes`. With another string, neither a radio button nor
  // a row would be marked.
  const [mode, setMode] = useState('dhcp');
  const modes = [
    { value: 'dhcp', label: words('Automatic', '自动获取') },
    { value: 'static', label: words('Fixed address', '静态地址') },
  ];
  return (
    <DemoScreen title={words('Radio', '单选框')}>
      <Sample style={{ gap: 22 }}>
        <Radio
          onChange={({ target }) =>
            Toast.info(target.checked ? words('Chosen', '已选中') : words('Not chosen', '未选中'))
          }
        >
          {words('Press me', '点击我')}
        </Radio>
        <Radio checked={false}>{words('Not chosen', '未选中')}</Radio>
        <Radio checked disabled>
          {words('Chosen and fixed', '已选中且禁用')}
        </Radio>
        <Radio checked={false} disabled>
          {words('Disabled', '禁用')}
        </Radio>
      </Sample>
      <Sample title={words('One of two', '二选一')}>
        <Radio.Group style={{ gap: 22 }}>
          {modes.map(({ value, label }) => (
            <Radio key={value} checked={mode === value} onChange={() => setMode(value)}>
              {label}
            </Radio>
          ))}
        </Radio.Group>
      </Sample>
      <Rows title={words('As rows', '列表形式')}>
        {modes.map(({ value, label }) => (
          <Row key={value} title={label} chosen={mode === value} onPress={() => setMode(value)} />
        ))}
      </Rows>
    </DemoScreen>
  );
}
