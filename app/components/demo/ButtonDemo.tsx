import { Colors } from '#/core/constants/Colors';
import { exitApp } from '#/platform/phone';
import { Iconfont } from '../icon/Iconfont';
import { Button } from '../kit/Button';
import { DemoScreen, Sample } from './Sample';
import { words } from './words';

const sizes = ['small', 'middle', 'lm', 'large'] as const;

/** Shows buttons of all kinds, sizes and states. */
export default function ButtonDemo() {
  return (
    <DemoScreen title={words('Buttons', '按钮')}>
      <Sample title={words('Primary', '主要按钮')} row>
        {sizes.map((size) => (
          <Button key={size} type="primary" size={size}>
            {size}
          </Button>
        ))}
      </Sample>
      <Sample title={words('Default', '默认按钮')} row>
        {sizes.map((size) => (
          <Button key={size} size={size}>
            {size}
          </Button>
        ))}
      </Sample>
      <Sample title={words('In a form', '表单中的按钮')}>
        <Button type="primary" size="large" icon={<Iconfont name="anquan" size={24} color={Colors.white} />}>
          {words('Protect', '安全防护')}
        </Button>
        <Button type="primary">{words('As wide as its place', '占满宽度')}</Button>
        <Button type="primary" loading>
          {words('Saving', '保存中')}
        </Button>
        <Button type="danger">{words('Delete', '删除')}</Button>
        <Button type="text">{words('My device is not in the list', '列表中没有我的设备')}</Button>
      </Sample>
      <Sample title={words('Disabled', '禁用')}>
        <Button type="primary" disabled>
          {words('Primary', '主要按钮')}
        </Button>
        <Button disabled>{words('Default', '默认按钮')}</Button>
      </Sample>
      <Button onPress={exitApp}>{words('Leave the application', '退出应用')}</Button>
    </DemoScreen>
  );
}
