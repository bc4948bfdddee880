/*
 * Draws two number fields that share one state, so a change in either shows in both. The first has
 * just a lower limit of 1; the second also has an upper limit of 9999 and its own button style.
 */
import { useState } from 'react';
import { StyleSheet } from 'react-native';
import { Stepper } from '../kit/Stepper';
import { List } from '../spare/List';
import { DemoScreen } from './Sample';
import { words } from './words';

/** Shows number fields with buttons for one more and one less. */
export default function StepperDemo() {
  // The type admits an empty string beside numbers, so code that calculates with the value has to
  // handle both.
  const [value, setValue] = useState<number | ''>(3);
  return (
    <DemoScreen title={words('Stepper', '步进器')}>
      <List>
        <List.Item extra={<Stepper value={value} onChange={setValue} min={1} />}>{words('Plain', '基础')}</List.Item>
        <List.Item
          extra={
            <Stepper
              value={value}
              onChange={setValue}
              min={1}
              max={9999}
              operatorStyle={styles.operator}
              operatorIconColor="#000000"
            />
          }
        >
          {words('Own buttons', '自定义按钮')}
        </List.Item>
      </List>
    </DemoScreen>
  );
}

const styles = StyleSheet.create({ operator: { borderRadius: 4, backgroundColor: '#ffd800' } });
