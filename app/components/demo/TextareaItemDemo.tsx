/*
 * Draws text areas in several variants: with and without a count, with a label, required, growing
 * and read only. Only the labelled note is tied to state here; the read-only one has a fixed
 * value, and the others get none.
 */
import { useState } from 'react';
import { TextareaItem } from '../kit/TextareaItem';
import { DemoScreen, Sample } from './Sample';
import { words } from './words';

/** Shows fields for several lines of text. */
export default function TextareaItemDemo() {
  // The sample text is taken on the first render only, so a later render doesn't overwrite what
  // the user typed.
  const [text, setText] = useState(words('Behind the reception desk', '前台后方'));
  const placeholder = words('Write something', '请输入');
  return (
    <DemoScreen title={words('Text areas', '多行输入')}>
      <Sample>
        <TextareaItem rows={4} placeholder={placeholder} />
        <TextareaItem rows={4} count={100} placeholder={placeholder} />
        <TextareaItem rows={4} count={100} value={text} onChange={setText}>
          {words('Note', '备注')}
        </TextareaItem>
        <TextareaItem rows={4} count={100} isRequired placeholder={placeholder}>
          {words('Required', '必填')}
        </TextareaItem>
        <TextareaItem autoHeight rows={1} placeholder={words('Grows with its text', '高度自适应')} />
        <TextareaItem editable={false} value={words('This cannot be changed.', '此内容不可修改。')} last>
          {words('Read only', '只读')}
        </TextareaItem>
      </Sample>
    </DemoScreen>
  );
}
