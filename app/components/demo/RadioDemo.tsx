import { useState } from 'react';
import { UiKit } from '../kit/UiKit';
import { Row } from '../screen/Row';
import { Rows } from '../screen/Rows';
import { DemoScreen, Sample } from './Sample';
import { words } from './words';

const { Radio, Toast } = UiKit;

export default function RadioDemo() {
  const [way, setWay] = useState('dhcp');
  const ways = [
    { value: 'dhcp', label: words('Automatic', '自动获取') },
    { value: 'static', label: words('Fixed address', '静态地址') },
  ];
  return (
    <DemoScreen title={words('Radio', '单选框')}>
      <Sample>
        <Radio onChange={({ target }) => Toast.info(String(target.checked))}>{words('Press me', '点击我')}</Radio>
        <Radio checked={false}>{words('Not chosen', '未选中')}</Radio>
        <Radio checked disabled>
          {words('Chosen and fixed', '已选中且禁用')}
        </Radio>
        <Radio checked={false} disabled>
          {words('Disabled', '禁用')}
        </Radio>
      </Sample>
      <Sample title={words('One of two', '二选一')}>
        {ways.map(({ value, label }) => (
          <Radio key={value} checked={way === value} onChange={() => setWay(value)}>
            {label}
          </Radio>
        ))}
      </Sample>
      <Rows title={words('As rows', '列表形式')}>
        {ways.map(({ value, label }) => (
          <Row key={value} title={label} chosen={way === value} onPress={() => setWay(value)} />
        ))}
      </Rows>
    </DemoScreen>
  );
}
