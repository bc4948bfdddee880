/*
 * Draws the checkbox in three forms: bare, as a list item and as an agreement line. One boolean
 * links the first bare checkbox with the first list item, so a change in either passes through
 * `change` and shows in both. The samples without `onChange` report nothing to this screen.
 */
import { useState } from 'react';
import { Colors } from '#/core/constants/Colors';
import { Checkbox } from '../kit/Checkbox';
import { List } from '../spare/List';
import { Toast } from '../spare/Toast';
import { DemoScreen, Sample } from './Sample';
import { words } from './words';

/** Shows checkboxes by themselves and in a list. */
export default function CheckboxDemo() {
  const [checked, setChecked] = useState(false);
  // Takes the new value from the event object instead of flipping `checked`, so the state follows
  // what the control reports.
  const change = ({ target }: { target: { checked: boolean } }) => {
    setChecked(target.checked);
    // Reads `target.checked` again because `checked` in this closure keeps its old value until the
    // next render.
    Toast.info(target.checked ? words('On', '已勾选') : words('Off', '未勾选'));
  };
  const label = words('Agree', '同意');
  return (
    <DemoScreen title={words('Checkbox', '复选框')}>
      <Sample style={{ gap: 22 }}>
        <Checkbox checked={checked} onChange={change}>
          {label}
        </Checkbox>
        <Checkbox checked disabled>
          {words('Chosen and fixed', '已选中且禁用')}
        </Checkbox>
        <Checkbox disabled>{words('Disabled', '禁用')}</Checkbox>
        <Checkbox style={{ fontSize: 18 }} styles={{ text: { fontSize: 12, color: Colors.text2 } }}>
          {words('Small', '小号')}
        </Checkbox>
      </Sample>
      <List renderHeader={words('In a list', '列表中')}>
        <Checkbox.CheckboxItem checked={checked} onChange={change}>
          {words('The same as above', '与上方同步')}
        </Checkbox.CheckboxItem>
        <Checkbox.CheckboxItem>{words('On its own', '独立选项')}</Checkbox.CheckboxItem>
        <Checkbox.CheckboxItem disabled>{words('Disabled', '禁用')}</Checkbox.CheckboxItem>
        <Checkbox.CheckboxItem disabled checked>
          {words('Chosen and fixed', '已选中且禁用')}
        </Checkbox.CheckboxItem>
      </List>
      <Sample style={{ gap: 22 }}>
        <Checkbox.AgreeItem>
          {words('I have read the agreement and accept every one of its terms.', '我已阅读并同意协议中的全部条款。')}
        </Checkbox.AgreeItem>
      </Sample>
    </DemoScreen>
  );
}
