import { ActionSheet } from '../kit/ActionSheet';
import { Badge } from '../kit/Badge';
import { Button } from '../kit/Button';
import { Toast } from '../spare/Toast';
import { DemoScreen, Sample } from './Sample';
import { words } from './words';

/**
 * Opens a sheet with sample actions, and then shows which one the user has chosen. `hasBadges`: two of them have a
 * badge.
 */
const openSheet = (hasBadges: boolean) => {
  const options = [
    words('Restart', '重启'),
    words('Upgrade', '升级'),
    words('Rename', '重命名'),
    words('Delete', '删除'),
    words('Cancel', '取消'),
  ];
  ActionSheet.showActionSheetWithOptions(
    {
      options,
      cancelButtonIndex: 4,
      destructiveButtonIndex: 3,
      badges: hasBadges
        ? [
            { index: 0, badge: <Badge dot /> },
            { index: 2, badge: <Badge text={3} /> },
          ]
        : undefined,
    },
    (index) => Toast.info(options[index] ?? ''),
  );
};

export default function ActionSheetDemo() {
  return (
    <DemoScreen title={words('Action sheet', '动作面板')}>
      <Sample>
        <Button onPress={() => openSheet(false)}>{words('Five options', '五个选项')}</Button>
        <Button onPress={() => openSheet(true)}>{words('With badges', '带徽标')}</Button>
      </Sample>
    </DemoScreen>
  );
}
