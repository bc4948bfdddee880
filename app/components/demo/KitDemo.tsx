/*
 * Turns the table of demo routes into a list of rows, each of which navigates to its route. The
 * titles are not stored with the routes: the English one is derived from the route name and the
 * Chinese one is looked up.
 */
import { navigateByName } from '#/core/navigation';
import { Row } from '../screen/Row';
import { Rows } from '../screen/Rows';
import { uiDemoRoutes } from './routes';
import { DemoScreen } from './Sample';
import { words } from './words';

/**
 * Keyed by route name. A route without an entry shows its bare route name as the Chinese title.
 */
const chinese: Record<string, string> = {
  ActionSheetDemo: '动作面板',
  ActivityIndicatorDemo: '活动指示器',
  AreaDemo: '页面组件',
  BadgeDemo: '徽标',
  ButtonDemo: '按钮',
  CheckboxDemo: '复选框',
  InputItemDemo: '输入框',
  ModalDemo: '对话框',
  NoticeBarDemo: '通知栏',
  PopoverDemo: '气泡',
  ProgressDemo: '进度条',
  RadioDemo: '单选框',
  SliderDemo: '滑块',
  StepperDemo: '步进器',
  StepsDemo: '步骤条',
  SwipeActionDemo: '滑动操作',
  SwitchDemo: '开关',
  TextareaItemDemo: '多行输入',
  ToastDemo: '轻提示',
};

/**
 * 'ActionSheetDemo' loses 'Demo' and becomes 'Action sheet'. The lookahead spares the capital at
 * the very start, which would otherwise become a blank and a small letter.
 */
const english = (route: string) =>
  route.replace('Demo', '').replace(/(?!^)[A-Z]/g, (letter) => ` ${letter.toLowerCase()}`);

/** The gallery's list of controls. */
export default function KitDemo() {
  // The keys of the route table decide which rows there are and in what order.
  return (
    <DemoScreen title={words('Controls', '控件')}>
      <Rows>
        {Object.keys(uiDemoRoutes.default.default).map((route) => (
          <Row
            key={route}
            title={words(english(route), chinese[route] ?? route)}
            onPress={() => navigateByName(route)}
          />
        ))}
      </Rows>
    </DemoScreen>
  );
}
